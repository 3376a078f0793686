/** An account is identified by a phone number without its calling code, or by an e-mail address. */
export type AuthType = 'phone' | 'email'

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

export const isEmail = (text: string) => EMAIL.test(text)

export const detectAuthType = (text: string): AuthType => (/^[\d\s+-]+$/.test(text) ? 'phone' : 'email')

/** Removes spaces and hyphens from phone numbers, and surrounding spaces from e-mail addresses. */
export const normalizeIdentifier = (text: string) => (detectAuthType(text) === 'phone' ? text.replace(/[\s-]/g, '') : text.trim())

export function isValidAuthIdentifier(text: string) {
  const bare = normalizeIdentifier(text)
  return /^\d{4,15}$/.test(bare) || isEmail(bare)
}

const OWN_DIGITS = ['٠١٢٣٤٥٦٧٨٩', '۰۱۲۳۴۵۶۷۸۹', '०१२३४५६७८९', '০১২৩৪৫৬৭৮৯', '０１２３４５６７８９']

/** Converts digits of other scripts, which some keyboards enter, to 0–9. */
export const toLatinDigits = (text: string) =>
  text.replace(/\p{Nd}/gu, digit => {
    const row = OWN_DIGITS.find(digits => digits.includes(digit))
    return row ? String(row.indexOf(digit)) : digit
  })
