const LENGTH = 6

/** The digits of the code, and the index of the focused box. */
export interface Boxes {
  digits: string[]
  current: number
}

export const emptyBoxes = (): Boxes => ({ digits: Array<string>(LENGTH).fill(''), current: 0 })

/** Enters a single digit into its box, and several digits (pasted or auto-filled) from the first box on. */
export function typeInto({ digits }: Boxes, box: number, text: string): Boxes {
  const typed = [...text.replace(/\D/g, '')].slice(0, LENGTH)
  if (typed.length > 1) return { digits: digits.map((digit, index) => typed[index] ?? digit), current: typed.length - 1 }
  const [digit = ''] = typed
  // all boxes are filled: a digit typed into the first one starts a new code
  if (digit && box === 0 && digits.every(Boolean)) return { digits: emptyBoxes().digits.with(0, digit), current: 1 }
  return { digits: digits.with(box, digit), current: digit ? Math.min(box + 1, LENGTH - 1) : box }
}

/** Backspace in an empty box deletes the previous digit. */
export const eraseBefore = ({ digits }: Boxes, box: number): Boxes => ({ digits: digits.with(box - 1, ''), current: box - 1 })

const SIX_DIGITS = /\d{6}/
const PATTERNS = [/\b\d{6}\b/, /验证码[:：\s]*\d{6}/, /verification\s*code[:：\s]*\d{6}/i, /code[:：\s]*\d{6}/i, /\d{6}\D*$/]

/** Extracts the code from a text message: preferably a standalone number, otherwise one after a keyword. */
export function extractVerificationCode(message: string) {
  const found = PATTERNS.map(pattern => pattern.exec(message)?.[0]).find(Boolean)
  return found && SIX_DIGITS.exec(found)?.[0]
}
