import { aesEncrypt } from '@/utils/server/signedHeader'

/** The width that the server judges a puzzle in. */
const JUDGED_WIDTH = 310

const RIGHT_GAP = 2

/** Where the handle stands while a finger drags it: its centre follows, and stops short of the bar's end. */
export function getHandleOffset(pointer: number, bar: { left: number; width: number }, handleWidth: number) {
  const half = Math.floor(handleWidth / 2)
  const furthest = Math.ceil(bar.width) - half - RIGHT_GAP
  const reached = Math.min(Math.ceil(pointer) - Math.ceil(bar.left), furthest)
  return (reached <= 0 ? half : reached) - half
}

/** The answer to a puzzle in the server's own measure; a handle that never moved has no place. */
export const getDropPoint = (offset: number | undefined, pictureWidth: number) => JSON.stringify({ x: offset === undefined ? null : (offset * JUDGED_WIDTH) / pictureWidth, y: 5 })

/** What travels of an answer: the point to be checked, and the proof that later calls show. */
export function encryptAnswer(point: string, { token, secretKey }: { token: string; secretKey?: string }) {
  const seal = (text: string) => (secretKey ? aesEncrypt(text, secretKey) : text)
  return { pointJson: seal(point), captchaVerification: seal(`${token}---${point}`) }
}
