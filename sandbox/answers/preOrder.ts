import type { OrderRequest, PreOrderChoice } from '../../src/api/preOrder'
import { CURRENCY, linesOf, priceOf, SAMPLE, SAMPLE_ITEMS, usableCoupons, type PreOrder } from '../preOrders'
import { refuse, type Call } from '../protocol'
import { pickUpStores } from '../stores'
import { say, texts } from '../texts'
import { pageOf, type Feature } from '../world'

const AWAITS_PAYMENT = texts('Awaiting payment | بانتظار الدفع | 待付款')

const preOrder: Feature = world => {
  const known = new Map<string, PreOrder>()
  let last = Date.now()
  const begin = (no: string, uid: number, lines: PreOrder['lines']) => {
    known.set(no, { uid, lines })
    return no
  }
  function find({ uid, params, body }: Call) {
    const found = known.get(params.no ?? body.preOrderNo)
    return found && found.uid === uid ? found : refuse('This purchase has ended. Please choose your goods again.')
  }
  const addressOf = ({ uid }: Call, id: unknown) => world.addresses.find(address => address.uid === uid && address.id === Number(id))

  return {
    'POST order/pre/order': ({ uid, language, body }) => ({ preOrderNo: begin(String(++last), uid!, linesOf(body.orderDetails, language)) }),

    'GET order/load/pre/:no': call => {
      const { no } = call.params
      const sample = known.get(SAMPLE)
      if (no === SAMPLE && (sample?.uid !== call.uid || sample?.order)) begin(no, call.uid!, linesOf(SAMPLE_ITEMS, call.language))
      const found = find(call)
      if (found.order) refuse('You have ordered this. You find it among your orders.')
      const person = world.person(call.uid)!
      const address = world.addresses.find(({ uid, isDefault }) => uid === call.uid && isDefault)
      const price = priceOf(found, { couponId: 0, useIntegral: false, shippingType: 1 }, address, person)
      return {
        orderInfoVo: {
          ...price,
          orderDetailList: found.lines,
          orderProNum: found.lines.reduce((sum, { payNum }) => sum + payNum, 0),
          currency: CURRENCY,
          addressId: address?.id ?? 0,
          userIntegral: person.record.integral ?? 0,
          userBalance: person.record.nowMoney ?? 0,
        },
        yuePayStatus: '1',
        payWeixinOpen: '1',
        storeSelfMention: 'true',
      }
    },
    'POST order/computed/price': call => {
      const choice = call.body as PreOrderChoice
      return priceOf(find(call), choice, addressOf(call, choice.addressId), world.person(call.uid)!)
    },
    'GET coupons/order/:no': call => usableCoupons(find(call), call.language),
    'GET store/list': call => pageOf(pickUpStores(call.language), call),

    'POST order/create': call => {
      const found = find(call)
      const request = call.body as OrderRequest
      const written = JSON.stringify(request)
      if (found.order) return found.order.request === written ? { orderNo: found.order.no } : refuse('You have ordered this. You find it among your orders.')
      const address = addressOf(call, request.addressId)
      if (request.shippingType === 1 && !address) refuse('Please say where to send it')
      if (request.shippingType === 2 && !(request.storeId && request.realName && request.phone)) refuse('Please say who picks it up, and where')
      const person = world.person(call.uid)!
      const { payFee, surplusIntegral } = priceOf(found, request, address, person)
      person.record.integral = surplusIntegral
      const no = `TS${++last}`
      found.order = { no, request: written }
      world.shopOrders.unshift({
        id: world.shopOrders.length + 1,
        orderId: no,
        uid: call.uid!,
        orderStatus: say(AWAITS_PAYMENT, call.language),
        paid: false,
        payPrice: payFee,
        currency: CURRENCY,
        payType: request.payType,
        createTime: new Date().toISOString().slice(0, 19).replace('T', ' '),
        mark: request.mark,
        orderInfoList: found.lines,
      })
      return { orderNo: no }
    },
  }
}

export default preOrder
