import Big from 'big.js'

type Amount = number | string | null | undefined

/** Calculates with decimal digits to avoid rounding errors; a missing amount counts as 0. */
const exactly = (how: 'plus' | 'minus' | 'times') => (a: Amount, b: Amount) => {
  try {
    return new Big(a || 0)[how](b || 0).toNumber()
  } catch {
    return Number.NaN
  }
}

export const $h = { Add: exactly('plus'), Sub: exactly('minus'), Mul: exactly('times') }
