import parse from 'libphonenumber-js/min'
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

/**
 * Splits a phone number into its calling code and national number, without the leading 0 used within the country. If the
 * number begins with "+" or "00", its own calling code replaces the given one. Incomplete numbers keep all their digits.
 */
export function parsePhone({ code, number }: PhoneNumber): PhoneNumber & { /** Like `number`, but with a leading 0 if one was entered. */ domesticNumber: string } {
  const digits = number.replace(/[^\d+]/g, '').replace(/^00/, '+')
  const isForeign = digits.startsWith('+')
  const phone = isForeign || code ? tryParse(digits, code) : undefined
  if (!phone) return { code, number: digits, domesticNumber: digits }
  return { code: phone.countryCallingCode, number: phone.nationalNumber, domesticNumber: isForeign ? phone.nationalNumber : digits }
}

/**
 * Converts an e-mail address or phone number to the form that the server expects. A leading 0 is kept, because some
 * accounts were registered with it.
 */
export function parseAccount({ account, phoneCode }: { account: string; phoneCode: string }) {
  if (detectAuthType(account) === 'email') return { isPhone: false, account: account.trim(), phoneCode }
  const { code, domesticNumber } = parsePhone({ code: phoneCode, number: account })
  return { isPhone: true, account: domesticNumber, phoneCode: code }
}
