import type { Feature } from '../world'

const order: Feature = () => ({
  'POST order/pre/order': () => ({ preOrderNo: String(Date.now()) }),
})

export default order
