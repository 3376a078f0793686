/** An account is identified by a phone number without its calling code, or by an e-mail address. */
export type AuthType = 'phone' | 'email'

const EMAIL_PATTERN = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

export const isEmail = (text: string) => EMAIL_PATTERN.test(text)

/**
 * Phone numbers may contain any separators, as in "(0176) 123/4567". Numbers copied from contacts, chats and web pages
 * also contain dashes and invisible characters for the text direction.
 */
export const detectAuthType = (text: string): AuthType =>
  /\d/.test(text) && !/[\p{L}@]/u.test(text) ? 'phone' : 'email'

/**
 * Removes spaces and hyphens from phone numbers, and surrounding spaces from other texts. Numbers with other separators
 * need `parsePhone`.
 */
export const normalizeIdentifier = (text: string) =>
  /^[\d\s+-]+$/.test(text) ? text.replace(/[\s-]/g, '') : text.trim()

export function isValidAuthIdentifier(text: string) {
  const normalized = normalizeIdentifier(text)
  return /^\d{4,15}$/.test(normalized) || isEmail(normalized)
}

/**
 * Whether the text has more digits than any phone number: 15 with the calling code, and a leading 0. Then it contains
 * two numbers, even if only a blank or dash separates them.
 */
export const hasTooManyDigits = (text: string) => /(\d\D*){17}/.test(text)

const DIGITS_BY_SCRIPT = ['٠١٢٣٤٥٦٧٨٩', '۰۱۲۳۴۵۶۷۸۹', '०१२३४५६७८९', '০১২৩৪৫৬৭৮৯', '０１２３４５６７８９']

/** Converts digits of other scripts, which some keyboards enter, to 0–9. */
export const toLatinDigits = (text: string) =>
  text.replace(/\p{Nd}/gu, digit => {
    const row = DIGITS_BY_SCRIPT.find(digits => digits.includes(digit))
    return row ? String(row.indexOf(digit)) : digit
  })
