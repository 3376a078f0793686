/** What an order comes to, as the shop counts it. */
export interface Totals {
  /** Before anything is taken off. */
  proTotalFee: number
  couponFee: number
  /** For the user's points. */
  deductionPrice: number
  freightFee: number
  payFee: number
}

/** Those of an order of which only the sum is known. */
export const sumOnly = (amount: number): Totals => ({ proTotalFee: amount, couponFee: 0, deductionPrice: 0, freightFee: 0, payFee: amount })
