import Big from 'big.js'

type Amount = number | string | null | undefined

const createOperation = (operation: 'plus' | 'minus' | 'times') => (a: Amount, b: Amount) => {
  try {
    return new Big(a || 0)[operation](b || 0).toNumber()
  } catch {
    return Number.NaN
  }
}

/** Adds, subtracts and multiplies decimal numbers without rounding errors. A missing amount counts as 0. */
export const $h = { Add: createOperation('plus'), Sub: createOperation('minus'), Mul: createOperation('times') }
