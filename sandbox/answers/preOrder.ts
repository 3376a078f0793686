import type { Feature } from '../world'

const preOrder: Feature = () => ({
  'POST order/pre/order': () => ({ preOrderNo: String(Date.now()) }),
})

export default preOrder
