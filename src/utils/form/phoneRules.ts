import parse from 'libphonenumber-js/min'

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
export function readPhone({ code, number }: Phone): Phone & { /** With its 0. */ atHome: string } {
  const bare = number.replace(/[^\d+]/g, '').replace(/^00/, '+')
  const isForeign = bare.startsWith('+')
  const phone = isForeign || code ? parsed(bare, code) : undefined
  if (!phone) return { code, number: bare, atHome: bare }
  return { code: phone.countryCallingCode, number: phone.nationalNumber, atHome: isForeign ? phone.nationalNumber : bare }
}
