import { withDefault, record, text, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/**
 * A puzzle in which the user slides a piece into its place: two pictures, and what must be sent back with the solution.
 */
const captchaSchema = record({ originalImageBase64: text, jigsawImageBase64: text, token: text }, { secretKey: text })
/** The puzzle of a captcha. */
export type SliderCaptcha = Infer<typeof captchaSchema>

// the captcha dialog handles all response codes itself
const captchaOptions = { noAuth: true, noVerify: true }

/** Requests a new puzzle. */
export const sliderCaptchaGet = (puzzle: {
  captchaType: string
  clientUid: string
  areaPhoneCode: string
  ts: number
}) =>
  backend.post('captcha/get', puzzle, {
    ...captchaOptions,
    schema: withDefault(captchaSchema, null),
    onLostResponse: 'readOnly',
  })

/** Checks where the user has moved the puzzle piece to. */
export const sliderCaptchaVerify = (answer: { captchaType: string; pointJson: string; token: string }) =>
  backend.post('captcha/check', answer, { ...captchaOptions, onLostResponse: 'repeatable' })
