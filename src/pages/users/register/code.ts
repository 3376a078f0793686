const LENGTH = 6

/** The boxes of the code, and which of them is typed into next. */
export interface Boxes {
  digits: string[]
  current: number
}

export const emptyBoxes = (): Boxes => ({ digits: Array<string>(LENGTH).fill(''), current: 0 })

/** One digit goes into its box; several at once, pasted or filled in by the phone, into the boxes from the first on. */
export function typeInto({ digits }: Boxes, box: number, text: string): Boxes {
  const typed = [...text.replace(/\D/g, '')].slice(0, LENGTH)
  if (typed.length > 1) return { digits: digits.map((digit, index) => typed[index] ?? digit), current: typed.length - 1 }
  const [digit = ''] = typed
  // nothing is left to fill in: the first digit begins a new code
  if (digit && box === 0 && digits.every(Boolean)) return { digits: emptyBoxes().digits.with(0, digit), current: 1 }
  return { digits: digits.with(box, digit), current: digit ? Math.min(box + 1, LENGTH - 1) : box }
}

/** Backspace in a box that is empty already takes the digit before it. */
export const eraseBefore = ({ digits }: Boxes, box: number): Boxes => ({ digits: digits.with(box - 1, ''), current: box - 1 })

const SIX_DIGITS = /\d{6}/
const PATTERNS = [/\b\d{6}\b/, /验证码[:：\s]*\d{6}/, /verification\s*code[:：\s]*\d{6}/i, /code[:：\s]*\d{6}/i, /\d{6}\D*$/]

/** The code in a text message: best a number that stands alone, else what follows a word for it. */
export function extractVerificationCode(message: string) {
  const found = PATTERNS.map(pattern => pattern.exec(message)?.[0]).find(Boolean)
  return found && SIX_DIGITS.exec(found)?.[0]
}
