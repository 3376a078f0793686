/*
 * Answers the wallet screens from the ledger, narrowed down to the caller's nowMoney entries. The
 * balance comes from the person's record, while the total spent and the monthly list are derived
 * from the entries.
 */
import { CURRENCY } from '../goods'
import { byMonth, titleOf, written } from '../ledger'
import { pageOf, type Feature } from '../world'

/** What moved the balance of the wallet. */
const bills: Feature = world => {
  const entriesOf = (uid?: number) => world.ledger.filter(entry => entry.uid === uid && entry.holding === 'nowMoney')
  // Any type other than all and income selects expenses. An amount of 0 shows up only without a
  // filter.
  const isOfType = ({ amount }: { amount: number }, type?: string) => !type || type === 'all' || (type === 'income' ? amount > 0 : amount < 0)

  return {
    'GET wallet/balance': ({ uid }) => ({
      nowMoney: (world.person(uid)?.record.nowMoney ?? 0).toFixed(2),
      orderStatusSum: entriesOf(uid).reduce((sum, { amount }) => sum - Math.min(0, amount), 0).toFixed(2),
      currency: CURRENCY,
    }),
    'GET wallet/bills': call => {
      // Pages before grouping, so a month that straddles two pages appears on both.
      const rows = pageOf(entriesOf(call.uid).filter(entry => isOfType(entry, call.query.type)), call).list
      return {
        list: byMonth(rows, ({ at }) => at).map(({ date, list }) => ({
          date,
          list: list.map(entry => ({ title: titleOf(entry, call.language), add_time: written(entry.at), pm: entry.amount > 0 ? 1 : 0, number: Math.abs(entry.amount).toFixed(2), currency: CURRENCY })),
        })),
      }
    },
  }
}

export default bills
