/*
 * Answers for users who refer others: commission, payouts, team, orders and rankings. Team and
 * orders belong to user 1 alone, while payouts and balances are looked up for the calling user.
 * Asking for a payout takes the amount from the commission balance at once and leaves the payout
 * waiting with status 0. The `payout` word registered with `world.onWord` later sets it to 1 when
 * paid, or to -1 when refused, which books the amount back.
 */
import type { MemberQuery, Period } from '../../src/api/promoter'
import { matchesSearch } from '../../src/utils/text/search'
import { cents, CURRENCY } from '../goods'
import { byMonth, titleOf, written } from '../ledger'
import { faceOf, type Member } from '../promoter'
import { refuse, type Call } from '../protocol'
import { pageOf, type Feature } from '../world'

const DAY = 86_400_000
/** The minimum payout, and the number of days for which commission stays frozen. */
const LEAST = 10
const FROZEN_DAYS = 7
const BANKS = ['Maybank', 'CIMB Bank', 'Bank Islam', 'Al Rajhi Bank', 'Emirates Islamic', '中国工商银行', '中国建设银行', 'HSBC']

/** Other promoters in the rankings. */
const OTHERS =
  'Halima Yusuf, Abdul Karim, 马美玲, Zainab Hussein, Farhan Iqbal, Ayşe Çelik, Ousmane Sow, Nurul Huda, Salim Haddad, Beatriz Nunes, Tarek Said, Wan Azman, Лейла Исмаилова, Junaid Mirza, Safiya Hamid, Hendra Wijaya, سلمى المصري, Ali Demir, Marwa Adel, Kofi Mensah, Rehana Akter, Dilshod Umarov, Samira Lahlou, Haris Begović, Ines Amari, Yahya Sani, Latifah Omar'
    .split(',')
    .map((nickname, index) => ({ uid: 3001 + index, nickname: nickname.trim(), avatar: faceOf(index + 2) }))

const promoter: Feature = world => {
  // These arrays belong to `world`, and payouts are added and changed in them directly. Sort only
  // filtered copies, or the shared order changes for every reader.
  const { team, orders, payouts } = world.promotion
  /** Only the sample user has referred other users. */
  const teamOf = (uid?: number) => (uid === 1 ? team : [])
  const ordersOf = (uid?: number) => (uid === 1 ? orders : [])
  // Rounds once, after adding up, so that 0.1 + 0.2 ends as "0.30" in spite of its floating-point
  // remainder.
  const sum = (amounts: number[]) => cents(amounts.reduce((total, amount) => total + amount, 0)).toFixed(2)
  /** Pages are split by row, so a month can continue on the next page. */
  const monthsOf = <T>(rows: readonly T[], call: Call, momentOf: (row: T) => number) => byMonth(pageOf(rows, call).list, momentOf)

  const about = (member: Member) => {
    // Compares the objects themselves, so an order has to hold the very `Member` from `team`; an
    // equal copy would count as no orders.
    const bought = orders.filter(order => order.member === member)
    return {
      uid: member.uid,
      nickname: member.nickname,
      avatar: member.avatar,
      time: written(member.joined),
      childCount: team.filter(({ inviter }) => inviter === member.uid).length,
      orderCount: bought.length,
      numberCount: sum(bought.map(({ amount }) => amount)),
      currency: CURRENCY,
    }
  }

  /** Sorted in descending order, including the sample user. */
  function ranking(type: unknown, own: (since: number) => number, others: (index: number) => number) {
    const days = (type as Period) === 'month' ? 30 : 7
    const me = world.person(1)!.record
    // The others' scores grow with the period. For the first of them, `byPeople` gives 14 / 2 = 7;
    // over 7 days that is 7 * 7 * 10 / 100 = 4.9, and over 30 days 21. The sample user's score is
    // counted from the real entries since the period began.
    return [
      ...OTHERS.map((other, index) => ({ ...other, score: Math.round(others(index) * days * 10) / 100 })),
      { uid: 1, nickname: me.nickname ?? '', avatar: me.avatar ?? '', score: own(Date.now() - days * DAY) },
    ].sort((one, other) => other.score - one.score)
  }
  // Rounding up happens after sorting, so 4.9 is shown as 5 people but still ranks below a true 5.
  const byPeople = (type: unknown) =>
    ranking(
      type,
      since => team.filter(({ joined }) => joined > since).length,
      index => 14 / (index + 2),
    ).map(({ score, ...who }) => ({ ...who, spreadCount: Math.ceil(score) }))
  // Also gives the user's place: whoever is not in the ranking has index -1, and adding 1 makes
  // that 0.
  const byCommission = (type: unknown) =>
    ranking(
      type,
      since => Number(sum(orders.filter(({ at }) => at > since).map(({ commission }) => commission))),
      index => 96 / (index + 1.5),
    )

  world.onWord('payout', 'paid|refused NUMBER: decides on what a user wants to have paid out', (what, number) => {
    const waiting = payouts.filter(({ status }) => !status)
    // Searched among the waiting payouts only, so each is decided once and a refused amount cannot
    // be booked back twice.
    const payout = waiting.find(({ id }) => id === Number(number))
    if (!payout || (what !== 'paid' && what !== 'refused')) return refuse(`Waiting are payouts ${waiting.map(({ id }) => id).join(', ')}`)
    payout.status = what === 'paid' ? 1 : -1
    if (what === 'refused') world.book(payout.uid, 'brokeragePrice', payout.extractPrice, 'Withdrawal refused | سحب مرفوض | 提现未通过')
    return `Payout ${number} was ${what}`
  })

  return {
    'GET promoter/summary': ({ uid }) => ({
      commissionCount: (world.person(uid)?.record.brokeragePrice ?? 0).toFixed(2),
      lastDayCount: sum(
        ordersOf(uid)
          .filter(({ at }) => written(at).slice(0, 10) === written(Date.now() - DAY).slice(0, 10))
          .map(({ commission }) => commission),
      ),
      extractCount: sum(payouts.filter(payout => payout.uid === uid && payout.status === 1).map(({ extractPrice }) => extractPrice)),
      currency: CURRENCY,
    }),
    'GET promoter/payouts': call => ({
      list: monthsOf(
        payouts.filter(({ uid }) => uid === call.uid),
        call,
        ({ at }) => at,
      ).map(({ date, list }) => ({
        date,
        list: list.map(({ status, extractPrice, at }) => ({ status, extractPrice: extractPrice.toFixed(2), createTime: written(at), currency: CURRENCY })),
      })),
    }),
    'GET promoter/commissions': call => ({
      list: monthsOf(world.entriesOf(call.uid, 'brokeragePrice'), call, ({ at }) => at).map(({ date, list }) => ({
        date,
        list: list.map(entry => ({
          title: titleOf(entry, call.language),
          type: entry.amount > 0 ? 1 : 2,
          price: Math.abs(entry.amount).toFixed(2),
          updateTime: written(entry.at),
          currency: CURRENCY,
        })),
      })),
    }),

    'GET promoter/payout/banks': () => BANKS,
    'GET promoter/payout/rules': ({ uid }) => ({
      minPrice: String(LEAST),
      commissionCount: (world.person(uid)?.record.brokeragePrice ?? 0).toFixed(2),
      brokenCommission: sum(
        ordersOf(uid)
          .filter(({ at }) => at > Date.now() - FROZEN_DAYS * DAY)
          .map(({ commission }) => commission),
      ),
      brokenDay: FROZEN_DAYS,
      currency: CURRENCY,
    }),
    'POST promoter/payout': ({ uid, body }) => {
      const amount = Number(body.money)
      // Written as a negation so that NaN, which a missing or unreadable amount becomes, is
      // refused too; `amount < LEAST` would let it through.
      if (!(amount >= LEAST)) refuse(`The least that is paid out is ${LEAST} ${CURRENCY}`)
      if (amount > (world.person(uid)?.record.brokeragePrice ?? 0)) refuse('You do not have that much commission yet')
      // Taken off when asked for, not when paid, so waiting payouts cannot exceed the balance: of
      // 25, a payout of 15 leaves 10, and a second one of 15 is refused.
      world.book(uid, 'brokeragePrice', -amount, 'Withdrawal | سحب | 提现')
      // The id comes from the length of the list, so decided payouts have to stay in it; removing
      // one would give out an id twice.
      const payout = { id: payouts.length + 1, uid: uid!, status: 0 as const, extractPrice: amount, at: Date.now() }
      payouts.unshift(payout)
      world.say(`Payout ${payout.id} of ${amount} ${CURRENCY} waits for "payout paid ${payout.id}" or "payout refused ${payout.id}"`)
    },

    'GET promoter/people/count': ({ uid }) => {
      const mine = teamOf(uid)
      // Members with grade 0 make up `total` and the others `totalLevel`: 9 members, 6 of them
      // with grade 0, give 6 and 3.
      const total = mine.filter(({ grade }) => !grade).length
      return { count: mine.length, total, totalLevel: mine.length - total }
    },
    'GET promoter/people': call => {
      const { keyword = '', grade, sortKey, isAsc } = call.query as unknown as MemberQuery
      // An absent `grade` becomes NaN, which equals no member's grade, so the result is then
      // empty.
      const found = teamOf(call.uid)
        .filter(member => member.grade === Number(grade) && matchesSearch(member.nickname, keyword.trim()))
        .sort((one, other) => other.joined - one.joined)
        .map(about)
      // `numberCount` is text, and as text "9.00" would come after "120.50", hence `Number`. The
      // sort is stable, so equal members stay newest first.
      if (sortKey && isAsc) found.sort((one, other) => (Number(one[sortKey]) - Number(other[sortKey])) * (isAsc === 'ASC' ? 1 : -1))
      return pageOf(found, call)
    },
    'GET promoter/orders': call => {
      const mine = ordersOf(call.uid)
      // Counted over all orders before paging, because a month split between pages would otherwise
      // show only the number of its orders on that page.
      const counts = new Map(byMonth(mine, ({ at }) => at).map(({ date, list }) => [date, list.length]))
      return {
        count: mine.length,
        list: monthsOf(mine, call, ({ at }) => at).map(({ date, list }) => ({
          time: date,
          count: counts.get(date),
          child: list.map(({ member, commission, orderNumber, at }) => ({
            nickname: member.nickname,
            avatar: member.avatar,
            number: commission.toFixed(2),
            currency: CURRENCY,
            ...(at % 3 ? { orderNumber } : { orderId: orderNumber }),
            time: written(at),
          })),
        })),
      }
    },

    'GET promoter/rank': call => pageOf(byPeople(call.query.type), call).list,
    'GET promoter/commission/rank': call =>
      pageOf(byCommission(call.query.type), call).list.map(({ nickname, avatar, score }) => ({ nickname, avatar, brokeragePrice: score.toFixed(2), currency: CURRENCY })),
    'GET promoter/commission/place': ({ uid, query }) => byCommission(query.type).findIndex(other => other.uid === uid) + 1,
  }
}

export default promoter
