import parse from 'libphonenumber-js/mobile'
import { detectAuthType } from './authIdentifier'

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

export interface ParsedPhone extends PhoneNumber {
  /** Like `number`, but with a leading 0 if one was entered. */
  domesticNumber: string
  /** All ways to write the number without its calling code, the entered one first: "01761234567", "1761234567". */
  spellings: string[]
}

/**
 * Splits a phone number into its calling code and national number, without the leading 0 used within the country. If
 * the number begins with "+" or "00", its own calling code replaces the given one. Incomplete numbers keep all their
 * digits.
 */
export function parsePhone({ code, number }: PhoneNumber): ParsedPhone {
  const typedDigits = number.replace(/[^\d+]/g, '').replace(/^00/, '+')
  // in countries that share +1, people also type the area code, which is part of codes such as +1868: 868 628 1234
  const digits = /^1\d{3}$/.test(code)
    ? typedDigits.replace(new RegExp(`^1?${code.slice(1)}(?=\\d{7}$)`), '')
    : typedDigits
  const hasPlus = digits.startsWith('+')
  const domestic = !hasPlus && code ? tryParse(digits, code) : undefined
  const international =
    hasPlus || (code && digits.startsWith(code)) ? tryParse(digits.replace(/^\+?/, '+'), code) : undefined
  // some numbers begin with their calling code although "+" is missing: 4917612345678 is a mobile number only with it
  const isInternational =
    international && (!domestic || international.isEqual(domestic) || (international.isValid() && !domestic.isValid()))

  const phone = isInternational ? international : domestic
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
  /** The server may have stored the account under any of these: see `findStoredAccount`. */
  spellings: string[]
}

export function parseAccount({ account, phoneCode }: { account: string; phoneCode: string }): TypedAccount {
  if (detectAuthType(account) === 'email')
    return { isPhone: false, account: account.trim(), phoneCode, spellings: [account.trim()] }
  const { code, number, spellings } = parsePhone({ code: phoneCode, number: account })
  return { isPhone: true, account: number, phoneCode: code, spellings }
}
