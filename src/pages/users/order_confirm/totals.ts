/** The totals of an order, as calculated by the server. */
export interface Totals {
  /** Before all discounts. */
  proTotalFee: number
  couponFee: number
  /** The discount for the user's points. */
  deductionPrice: number
  freightFee: number
  payFee: number
}

/** Totals for an order of which only the final amount is known. */
export const sumOnly = (amount: number): Totals => ({ proTotalFee: amount, couponFee: 0, deductionPrice: 0, freightFee: 0, payFee: amount })
