const CODE_LENGTH = 6

/**
 * The state of `VerificationCodeBoxes`: one digit per box, empty if not entered yet, and the index of the focused box.
 */
export interface CodeInputState {
  digits: string[]
  focusedIndex: number
}

/** Returns the state before anything is entered. */
export const getEmptyCodeInput = (): CodeInputState => ({
  digits: Array<string>(CODE_LENGTH).fill(''),
  focusedIndex: 0,
})

/**
 * Returns the state after text was entered into a box. A single digit goes into that box; several digits (pasted or
 * auto-filled) fill the boxes from the first one on.
 */
export function enterDigits({ digits }: CodeInputState, boxIndex: number, text: string): CodeInputState {
  const newDigits = [...text.replace(/\D/g, '')].slice(0, CODE_LENGTH)
  if (newDigits.length > 1)
    return { digits: digits.map((digit, index) => newDigits[index] ?? digit), focusedIndex: newDigits.length - 1 }
  const [digit = ''] = newDigits
  // all boxes are filled: a digit typed into the first one starts a new code
  if (digit && boxIndex === 0 && digits.every(Boolean))
    return { digits: getEmptyCodeInput().digits.with(0, digit), focusedIndex: 1 }
  return {
    digits: digits.with(boxIndex, digit),
    focusedIndex: digit ? Math.min(boxIndex + 1, CODE_LENGTH - 1) : boxIndex,
  }
}

/** Returns the state after pressing Backspace in an empty box, which deletes the digit before it. */
export const deletePreviousDigit = ({ digits }: CodeInputState, boxIndex: number): CodeInputState => ({
  digits: digits.with(boxIndex - 1, ''),
  focusedIndex: boxIndex - 1,
})

const SIX_DIGITS = /\d{6}/
/** Ordered by preference: the first pattern that matches is used. */
const CODE_PATTERNS = [
  /\b\d{6}\b/,
  /验证码[:：\s]*\d{6}/,
  /verification\s*code[:：\s]*\d{6}/i,
  /code[:：\s]*\d{6}/i,
  /\d{6}\D*$/,
]

/**
 * Returns the six-digit code in a text message: preferably a separate number, otherwise digits after a word such as
 * "code".
 */
export function extractVerificationCode(message: string) {
  const match = CODE_PATTERNS.map(pattern => pattern.exec(message)?.[0]).find(Boolean)
  return match && SIX_DIGITS.exec(match)?.[0]
}
