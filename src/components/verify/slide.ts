import { aesEncrypt } from '@/utils/server/signedHeader'

/** The picture width, in pixels, to which the positions sent to the server refer. */
const SERVER_PICTURE_WIDTH_PX = 310

const RIGHT_GAP_PX = 2

/** Returns the offset of the handle while it is dragged: its centre follows the pointer, but stops before the end of the bar. */
export function getHandleOffset(pointer: number, bar: { left: number; width: number }, handleWidth: number) {
  const half = Math.floor(handleWidth / 2)
  const furthest = Math.ceil(bar.width) - half - RIGHT_GAP_PX
  const reached = Math.min(Math.ceil(pointer) - Math.ceil(bar.left), furthest)
  return (reached <= 0 ? half : reached) - half
}

/** Returns the position to send to the server, scaled to its picture width; `x` is null if the handle was not moved. */
export const getDropPoint = (offset: number | undefined, pictureWidth: number) =>
  JSON.stringify({ x: offset === undefined ? null : (offset * SERVER_PICTURE_WIDTH_PX) / pictureWidth, y: 5 })

/** Returns the position to verify, and the proof that later requests include, encrypted if the server has sent a key. */
export function encryptAnswer(point: string, { token, secretKey }: { token: string; secretKey?: string }) {
  const encrypt = (text: string) => (secretKey ? aesEncrypt(text, secretKey) : text)
  return { pointJson: encrypt(point), captchaVerification: encrypt(`${token}---${point}`) }
}
