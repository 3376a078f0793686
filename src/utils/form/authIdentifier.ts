/** What people sign in with: a phone number without its calling code, or an e-mail address. */
export type AuthType = 'phone' | 'email'

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

export const isEmail = (text: string) => EMAIL.test(text)

export const detectAuthType = (text: string): AuthType => (/^[\d\s+-]+$/.test(text) ? 'phone' : 'email')

/** As the server knows it: blanks and hyphens only make a number easier to read. */
export const normalizeIdentifier = (text: string) => (detectAuthType(text) === 'phone' ? text.replace(/[\s-]/g, '') : text.trim())

export function isValidAuthIdentifier(text: string) {
  const bare = normalizeIdentifier(text)
  return /^\d{4,15}$/.test(bare) || isEmail(bare)
}

const OWN_DIGITS = ['٠١٢٣٤٥٦٧٨٩', '۰۱۲۳۴۵۶۷۸۹', '०१२३४५६७८९', '০১২৩৪৫৬৭৮৯', '０１２３４５６７８９']

/** The keyboards of several languages write digits of their own; phone numbers and codes travel in the common ones. */
export const toLatinDigits = (text: string) =>
  text.replace(/\p{Nd}/gu, digit => {
    const row = OWN_DIGITS.find(digits => digits.includes(digit))
    return row ? String(row.indexOf(digit)) : digit
  })
