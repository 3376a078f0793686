import { or, record, text, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** A slider puzzle: two pictures, and the token and key for sending the solution. */
const challenge = record({ originalImageBase64: text, jigsawImageBase64: text, token: text }, { secretKey: text })
export type Challenge = Read<typeof challenge>

// the slider handles all response codes itself
const open = { noAuth: true, noVerify: true }

export const sliderCaptchaGet = (puzzle: { captchaType: string; clientUid: string; areaPhoneCode: string; ts: number }) =>
  backend.post('captcha/get', puzzle, { ...open, read: or(challenge, null), onLostResponse: 'readOnly' })

export const sliderCaptchaVerify = (answer: { captchaType: string; pointJson: string; token: string }) =>
  backend.post('captcha/check', answer, { ...open, onLostResponse: 'repeatable' })
