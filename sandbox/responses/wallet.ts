/*
 * Serves the balance, its history, recharges and the transfer of commission, and the member levels
 * with their experience points. Amounts change only through `world.book`, and the lists are read
 * back with `getBalanceChanges`. In the answers, a change is split into an amount without a sign
 * and a separate marker for its direction.
 */
import { SHOP_CURRENCY } from '../goods'
import { groupByMonth, translateTitle, formatDisplayTime } from '../ledger'
import { refuse } from '../protocol'
import { translate, parseTranslations } from '../texts'
import { paginate, type Feature } from '../world'
import { createWechatPayment, PAYMENT_CONFIRMATION_MS } from './order'

/** Recharge offers: the amount to pay, and the bonus. */
const RECHARGE_OFFERS = [
  [20, 0],
  [50, 2],
  [100, 5],
  [200, 12],
  [500, 40],
] as const
const MAX_RECHARGE = 50_000

const NOTES = [
  'The balance pays for everything in the shop | الرصيد يدفع ثمن كل ما في المتجر | 余额可用于支付商城内的所有商品',
  'Money in your balance cannot be paid out | لا يمكن سحب المال من الرصيد | 余额不可提现',
  'A recharge arrives within a few seconds | يصل الشحن خلال ثوانٍ | 充值几秒内到账',
].map(parseTranslations)

/** The experience points that each member level requires. */
const LEVELS = [0, 100, 500, 1000]

/**
 * Any type other than `all` and `income` selects the negative amounts. A change of 0 appears only
 * in the full list.
 */
const isOfType = (amount: number, type?: string) =>
  !type || type === 'all' || (type === 'income' ? amount > 0 : amount < 0)

/**
 * `orderStatusSum` adds up what was spent, as income counts as 0: changes of 50, -20 and -5 give
 * 25.00.
 */
const wallet: Feature = world => ({
  'GET wallet/balance': ({ uid }) => ({
    nowMoney: (world.person(uid)?.record.nowMoney ?? 0).toFixed(2),
    orderStatusSum: world
      .getBalanceChanges(uid, 'nowMoney')
      .reduce((sum, { amount }) => sum - Math.min(0, amount), 0)
      .toFixed(2),
    currency: SHOP_CURRENCY,
  }),
  'GET wallet/bills': call => {
    // Pages are cut before the grouping, so they count entries and not months. A month can
    // therefore continue on the next page.
    const rows = paginate(
      world.getBalanceChanges(call.uid, 'nowMoney').filter(({ amount }) => isOfType(amount, call.query.type)),
      call,
    ).list
    // A change of -12.5 is sent as `pm` 0 and `number` 12.50.
    return {
      list: groupByMonth(rows, ({ at }) => at).map(({ date, list }) => ({
        date,
        list: list.map(entry => ({
          title: translateTitle(entry, call.language),
          add_time: formatDisplayTime(entry.at),
          pm: entry.amount > 0 ? 1 : 0,
          number: Math.abs(entry.amount).toFixed(2),
          currency: SHOP_CURRENCY,
        })),
      })),
    }
  },
  'GET wallet/recharge': ({ language }) => ({
    rechargeQuota: RECHARGE_OFFERS.map(([price, giveMoney], index) => ({ id: index + 1, price, giveMoney })),
    rechargeAttention: NOTES.map(note => translate(note, language)),
    currency: SHOP_CURRENCY,
  }),
  'POST wallet/recharge': ({ uid, platform, body }) => {
    // Offer ids start at 1, so id 3 is the offer of 100 with a bonus of 5. Without an id the
    // amount is free and brings no bonus.
    const offer = body.id ? (RECHARGE_OFFERS[body.id - 1] ?? refuse('This is no longer offered')) : undefined
    const price = Number(body.price)
    // The negated range check also refuses `NaN`. With an offer, the price must be exactly the
    // price of the offer, as the bonus depends on it.
    if (!(price > 0 && price <= MAX_RECHARGE) || (offer && offer[0] !== price))
      refuse('This amount cannot be recharged')
    // The money is booked after the answer has gone out, as with a payment that is confirmed
    // later. `unref` keeps the waiting timer from holding the process open.
    setTimeout(() => {
      world.book(uid, 'nowMoney', price, 'Recharge | شحن الرصيد | 充值')
      if (offer) world.book(uid, 'nowMoney', offer[1], 'Recharge bonus | مكافأة الشحن | 充值赠送')
    }, PAYMENT_CONFIRMATION_MS).unref()
    // On h5 the answer has no payment data.
    return platform === 'h5'
      ? { payType: 'weixinh5' }
      : { payType: 'weixin', jsConfig: createWechatPayment(`R${Date.now()}`) }
  },
  'POST wallet/transfer': ({ uid, body }) => {
    const price = Number(body.price)
    if (!(price > 0)) refuse('Please enter how much to transfer')
    // A missing commission counts as 0. Both checks come before the two bookings, which move the
    // same amount from one account to the other.
    if (price > (world.person(uid)!.record.brokeragePrice ?? 0)) refuse('You have less commission than that')
    world.book(uid, 'brokeragePrice', -price, 'To the balance | إلى الرصيد | 转入余额')
    world.book(uid, 'nowMoney', price, 'From commission | من العمولة | 佣金转入')
  },

  'GET member/levels': () => LEVELS.map(experience => ({ experience })),
  'GET member/experience': call =>
    paginate(
      world.getBalanceChanges(call.uid, 'experience').map(entry => ({
        title: translateTitle(entry, call.language),
        createTime: formatDisplayTime(entry.at),
        type: entry.amount > 0 ? 1 : undefined,
        experience: Math.abs(entry.amount),
      })),
      call,
    ),
})

export default wallet
