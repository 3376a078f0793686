import { request } from '@/utils/server/request'

/** A slider puzzle as the server issues it: two pictures, and what its answer is sent with. */
export interface Challenge {
  originalImageBase64: string
  jigsawImageBase64: string
  token: string
  secretKey?: string
}

// the slider reads every reply itself, whatever its code
const open = { noAuth: true, noVerify: true }

export const sliderCaptchaGet = (puzzle: { captchaType: string; clientUid: string; areaPhoneCode: string; ts: number }) =>
  request.post<Challenge | null>('captcha/get', puzzle, open)

export const sliderCaptchaVerify = (answer: { captchaType: string; pointJson: string; token: string }) => request.post('captcha/check', answer, open)
