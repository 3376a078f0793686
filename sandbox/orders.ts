import { getDrawingUrl } from './drawings'
import { sampleTours, toTourRow } from './tours'
import { translate, parseTranslations } from './texts'

/** An order of the order service, in the format sent to the app. */
export interface Order {
  orderId: number
  orderNumber: string
  /** The buyer's id. */
  uid: number
  orderStatus: 'CREATED' | 'PENDING' | 'PAID' | 'PAID_SUCCESS' | 'CANCELLED' | 'CANCELED' | 'COMPLETED' | 'FINISHED'
  paymentStatus: 'UNPAID' | 'PAID'
  productType: 'TRAVEL' | 'RETAIL' | 'INFO_SERVICE'
  productName: string
  productId: number
  /** Some services send an object, others JSON text. */
  productPayload: Record<string, unknown> | string
  totalAmount: number
  currency: string
  paymentMethod: string
  /** The buyer's message with the payment. */
  remark?: string
  createdAt: string
  updatedAt: string
  paidAt?: string
}

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/** The order statuses that each filter of the app's order list includes. */
export const STATUSES_BY_FILTER: Record<string, Order['orderStatus'][]> = {
  CREATED: ['CREATED', 'PENDING'],
  PAID: ['PAID', 'PAID_SUCCESS'],
  CANCELLED: ['CANCELLED', 'CANCELED'],
}
export const isUnpaid = ({ orderStatus }: Order) => STATUSES_BY_FILTER.CREATED!.includes(orderStatus)

/** Names of products other than tours, in the user's language. */
const SHOP_PRODUCTS = [
  ['dates-mixed', 'Stuffed Medjool dates, gift box | تمر مجدول محشو، علبة هدايا | 椰枣礼盒'],
  ['prayer-mat-green', 'Velvet prayer mat with padding | سجادة صلاة مخملية مبطنة | 加厚丝绒礼拜毯'],
  ['honey', 'Sidr honey, 500 g | عسل سدر، 500 غ | 枣花蜜 500克'],
] as const
const INFO_SERVICE_NAME = 'Halal rules for exporters, one year | دليل الحلال للمصدرين، سنة واحدة | 清真出口规则，一年'

/** Returns the product's name in the user's language. */
export function getProductName(language: string, { productType, productId, productName }: Order) {
  if (productType === 'TRAVEL') return toTourRow(sampleTours[productId - 1]!, language, false).title ?? productName
  const names = productType === 'RETAIL' ? SHOP_PRODUCTS[productId - 1]?.[1] : INFO_SERVICE_NAME
  return names ? translate(parseTranslations(names), language) : productName
}

/** Each row: status | type and product id | adults and children, or pieces | amount | hours ago */
const ROWS = `
CREATED | TRAVEL 1 | 2 1 | 3354 USD | 0.2
PENDING | TRAVEL 3 | 2 2 | 9248 MYR | 3
PAID | TRAVEL 9 | 2 0 | 2360 USD | 26
CREATED | RETAIL 1 | 2 | 49.8 USD | 30
PAID_SUCCESS | RETAIL 2 | 1 | 38 USD | 75
PAID | INFO_SERVICE 1 | 1 | 120 USD | 120
COMPLETED | TRAVEL 24 | 1 0 | 2980 CNY | 900
CANCELLED | TRAVEL 8 | 2 0 | 1780 USD | 1000
CANCELED | TRAVEL 10 | 1 3 | 12180 AED | 1400
FINISHED | RETAIL 3 | 3 | 54 USD | 2100`

/** Sample orders in every state. */
export const createSampleOrders = (): Order[] =>
  ROWS.trim()
    .split('\n')
    .map((row, index, { length }) => {
      const [status = '', product = '', counts = '', money = '', hours] = row.split('|').map(part => part.trim())
      const [productType, productId] = product.split(' ') as [Order['productType'], string]
      const [first = 1, second] = counts.split(' ').map(Number)
      const [totalAmount, currency = ''] = money.split(' ')
      const at = (minutes: number) => new Date(Date.now() - Number(hours) * HOUR + minutes * MINUTE).toISOString()
      // one of the cancelled orders had been paid before
      const isPaid = !['CREATED', 'PENDING', 'CANCELED'].includes(status)
      const orderId = 70_000 + length - index
      const tour = productType === 'TRAVEL' ? sampleTours[Number(productId) - 1] : undefined
      const goods = productType === 'RETAIL' ? SHOP_PRODUCTS[Number(productId) - 1] : undefined
      const payload = {
        ...(tour ? { adults: first, children: second, participants: first + (second ?? 0) } : { quantity: first }),
        // one order has no picture, so that the app has to load it from the tour
        ...(tour && index !== 6 && { images: toTourRow(tour, 'en', false).images }),
        ...(goods && { image: getDrawingUrl(`goods/${goods[0]}`) }),
      }
      const order: Order = {
        orderId,
        orderNumber: `T${at(0).slice(0, 10).replaceAll('-', '')}${orderId}`,
        uid: 1,
        orderStatus: status as Order['orderStatus'],
        paymentStatus: isPaid ? 'PAID' : 'UNPAID',
        productType,
        productName: '',
        productId: Number(productId),
        productPayload: index % 2 ? JSON.stringify(payload) : payload,
        totalAmount: Number(totalAmount),
        currency,
        paymentMethod: 'paypal',
        createdAt: at(0),
        updatedAt: at(isPaid ? 2 : 0),
        ...(isPaid && { paidAt: at(2) }),
      }
      return { ...order, productName: getProductName('en', order) }
    })
