/** One order of the order service, as the app is given it. */
export interface Order {
  orderId: number
  orderNumber: string
  /** Whose it is. */
  uid: number
  orderStatus: 'CREATED' | 'PAID' | 'CANCELLED' | 'COMPLETED'
  paymentStatus: 'UNPAID' | 'PAID'
  productType: 'TRAVEL' | 'RETAIL' | 'INFO_SERVICE'
  productName: string
  productId: number
  productPayload: Record<string, unknown>
  totalAmount: number
  currency: string
  paymentMethod: string
  createdAt: string
  updatedAt: string
  paidAt?: string
}
