import parse from 'libphonenumber-js/min'
import { detectAuthType } from './authIdentifier'

export interface Phone {
  /** The calling code, in digits; empty where none is known. */
  code: string
  number: string
}

function parsed(text: string, code: string) {
  try {
    return parse(text, { defaultCallingCode: code, extract: false })
  } catch {
    // no country has this code
    return undefined
  }
}

/**
 * A number as it is dialled from abroad, by the rules of its country: with "+" or "00" it brings its own calling code,
 * and a 0 that is only dialled at home is left out. What is no number yet stays as it is.
 */
export function parsePhone({ code, number }: Phone): Phone & { /** With its 0. */ domesticNumber: string } {
  const bare = number.replace(/[^\d+]/g, '').replace(/^00/, '+')
  const isForeign = bare.startsWith('+')
  const phone = isForeign || code ? parsed(bare, code) : undefined
  if (!phone) return { code, number: bare, domesticNumber: bare }
  return { code: phone.countryCallingCode, number: phone.nationalNumber, domesticNumber: isForeign ? phone.nationalNumber : bare }
}

/**
 * How the server knows an account: an e-mail address, or a phone number with its own calling code, however the user wrote
 * it. A 0 that is dialled at home stays: accounts have been registered with it.
 */
export function parseAccount({ account, phoneCode }: { account: string; phoneCode: string }) {
  if (detectAuthType(account) === 'email') return { isPhone: false, account: account.trim(), phoneCode }
  const { code, domesticNumber: domesticNumber } = parsePhone({ code: phoneCode, number: account })
  return { isPhone: true, account: domesticNumber, phoneCode: code }
}
