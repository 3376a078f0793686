import { commonDigits } from './authIdentifier'

/** A number as any keyboard writes it: "12,5" has a fraction, "45,000" and "45.000" have thousands. */
export function numberIn(typed: string) {
  const [, whole = '', fraction = ''] = /^(.*?)(?:[.,٫](\d{1,2}))?$/.exec(commonDigits(typed).trim()) ?? []
  return Number(`${whole.replace(/[.,٫٬\s]/g, '')}.${fraction}`)
}
