import Big from 'big.js'

type Amount = number | string | null | undefined

/** Calculates with decimal digits to avoid rounding errors; a missing amount counts as 0. */
const createOperation = (operation: 'plus' | 'minus' | 'times') => (a: Amount, b: Amount) => {
  try {
    return new Big(a || 0)[operation](b || 0).toNumber()
  } catch {
    return Number.NaN
  }
}

export const $h = { Add: createOperation('plus'), Sub: createOperation('minus'), Mul: createOperation('times') }
