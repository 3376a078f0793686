/** The totals of an order, as calculated by the server. */
export interface OrderTotals {
  /** The price of the products, before discounts. */
  proTotalFee: number
  /** The discount of the coupon. */
  couponFee: number
  /** The discount for the user's points. */
  deductionPrice: number
  /** The shipping fee. */
  freightFee: number
  /** The final amount. */
  payFee: number
}

/** Returns totals without discounts and shipping fee, for an order of which only the final amount is known. */
export const toOrderTotals = (amount: number): OrderTotals => ({
  proTotalFee: amount,
  couponFee: 0,
  deductionPrice: 0,
  freightFee: 0,
  payFee: amount,
})
