import parse from 'libphonenumber-js/mobile'
import { detectAuthType, hasTooManyDigits } from './authIdentifier'

export interface PhoneNumber {
  /** Digits of the calling code; empty if unknown. */
  code: string
  number: string
}

function tryParse(text: string, code: string) {
  try {
    return parse(text, { defaultCallingCode: code, extract: false })
  } catch {
    // unknown calling code
    return undefined
  }
}

/**
 * Whether a whole phone number is followed by a second one or an extension, as in "2161 8888 / 8889" or "2161 8888 ext.
 * 12". After an area code, a "/" is only a separator: "030 / 123 45 67".
 */
const hasSecondNumber = (typed: string) =>
  hasTooManyDigits(typed) ||
  /\d{7}\D+\d/.test(typed.replace(/[^\p{L}\d+/&#,;،؛，；、]/gu, '').replace(/^((\+|00)\d{3}|0)/, ''))

export interface ParsedPhone extends PhoneNumber {
  /** Like `number`, but with a leading 0 if one was entered. */
  domesticNumber: string
  /** All ways to write the number without its calling code, the entered one first: "01761234567", "1761234567". */
  spellings: string[]
}

/**
 * Splits a phone number into its calling code and national number, without the leading 0 used within the country. If
 * the number begins with "+" or "00", its own calling code replaces the given one. Incomplete numbers keep all their
 * digits. Two numbers in one text are returned as they were typed, so that validations refuse them.
 */
export function parsePhone({ code, number }: PhoneNumber): ParsedPhone {
  let digits = number.replace(/[^\d+]/g, '').replace(/^00/, '+')
  // codes such as 1868 include an area code, which people type too: 868 628 1234
  if (/^1\d{3}$/.test(code) && /^1?\d{10}$/.test(digits)) {
    if (digits.slice(-10, -7) === code.slice(1)) digits = digits.slice(-7)
    // some of these countries have several area codes
    else code = '1'
  }
  const hasPlus = digits.startsWith('+')
  const domestic = !hasPlus && code ? tryParse(digits, code) : undefined
  const international =
    hasPlus || (code && digits.startsWith(code)) ? tryParse(digits.replace(/^\+?/, '+'), code) : undefined
  // some numbers begin with their calling code although "+" is missing: 4917612345678 is a mobile number only with it
  const isInternational =
    international && (!domestic || international.isEqual(domestic) || (international.isValid() && !domestic.isValid()))

  const phone = isInternational ? international : domestic
  // some people also write a "/" elsewhere: "0176 1234/5678" is one mobile number
  if (!phone?.isValid() && hasSecondNumber(number)) return { code, number, domesticNumber: number, spellings: [number] }
  if (!phone) return { code, number: digits, domesticNumber: digits, spellings: [digits] }
  const { countryCallingCode, nationalNumber } = phone
  const domesticNumber = isInternational ? nationalNumber : digits
  // not always with a 0: Russian numbers are dialled with an 8, Italian ones always have their 0
  const dialledNumber = phone.formatNational().replace(/\D/g, '')
  return {
    code: countryCallingCode,
    number: nationalNumber,
    domesticNumber,
    spellings: [...new Set([domesticNumber, nationalNumber, dialledNumber])],
  }
}

/** An account as typed into a form: an e-mail address, or a phone number without its calling code. */
export interface TypedAccount {
  isPhone: boolean
  account: string
  phoneCode: string
  /** The server may have stored the account as any of these, the entered one first: see `findStoredAccount`. */
  spellings: { phoneCode: string; account: string }[]
}

export function parseAccount({ account, phoneCode }: { account: string; phoneCode: string }): TypedAccount {
  if (detectAuthType(account) === 'email') {
    const email = { phoneCode, account: account.trim() }
    return { isPhone: false, ...email, spellings: [email] }
  }
  const { code, number, spellings: numbers } = parsePhone({ code: phoneCode, number: account })
  const spellings = numbers.map(spelling => ({ phoneCode: code, account: spelling }))
  const digits = code + number
  if (/^1\d{10}$/.test(digits)) {
    // +1 868 628 1234 has the calling code 1 or, in the country list, 1868
    const otherCode = code === '1' ? digits.slice(0, 4) : '1'
    spellings.push({ phoneCode: otherCode, account: digits.slice(otherCode.length) })
  }
  return { isPhone: true, account: number, phoneCode: code, spellings }
}
