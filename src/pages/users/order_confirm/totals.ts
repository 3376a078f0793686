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
