import { aesEncrypt } from '@/utils/server/signedHeader'

/** The width of the picture in pixels on which the server bases positions, whatever its size on the screen. */
const SERVER_PICTURE_WIDTH_PX = 310

const RIGHT_GAP_PX = 2

/**
 * Returns the offset of the handle while it is dragged: its centre follows the pointer, but stops before the end of the
 * bar.
 */
export function getHandleOffset(pointer: number, bar: { left: number; width: number }, handleWidth: number) {
  const halfWidth = Math.floor(handleWidth / 2)
  const maxCentre = Math.ceil(bar.width) - halfWidth - RIGHT_GAP_PX
  const centre = Math.min(Math.ceil(pointer) - Math.ceil(bar.left), maxCentre)
  return (centre <= 0 ? halfWidth : centre) - halfWidth
}

/** Returns the position to send to the server, scaled to its picture width; `x` is null if the handle was not moved. */
export const getDropPoint = (offset: number | undefined, pictureWidth: number) =>
  JSON.stringify({ x: offset === undefined ? null : (offset * SERVER_PICTURE_WIDTH_PX) / pictureWidth, y: 5 })

/**
 * Returns the position for the server to verify (`pointJson`), and the proof that is sent with later requests
 * (`captchaVerification`). Both are encrypted if the server has sent a key.
 */
export function encryptAnswer(point: string, { token, secretKey }: { token: string; secretKey?: string }) {
  const encrypt = (text: string) => (secretKey ? aesEncrypt(text, secretKey) : text)
  return { pointJson: encrypt(point), captchaVerification: encrypt(`${token}---${point}`) }
}
