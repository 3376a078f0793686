import type { ReferredUserQuery, RankingPeriod } from '../../src/api/promoter'
import { matchesSearch } from '../../src/utils/text/search'
import { roundToCents, SHOP_CURRENCY } from '../goods'
import { groupByMonth, translateTitle, formatDisplayTime } from '../ledger'
import { getAvatarUrl, type Member } from '../promoter'
import { refuse, type Call } from '../protocol'
import { paginate, type Feature } from '../world'

const DAY = 86_400_000
const MIN_PAYOUT = 10
/** Commission can be paid out after this number of days. */
const FROZEN_DAYS = 7
const BANKS = [
  'Maybank',
  'CIMB Bank',
  'Bank Islam',
  'Al Rajhi Bank',
  'Emirates Islamic',
  '中国工商银行',
  '中国建设银行',
  'HSBC',
]

/** Other promoters in the rankings. */
const OTHERS =
  'Halima Yusuf, Abdul Karim, 马美玲, Zainab Hussein, Farhan Iqbal, Ayşe Çelik, Ousmane Sow, Nurul Huda, Salim Haddad, Beatriz Nunes, Tarek Said, Wan Azman, Лейла Исмаилова, Junaid Mirza, Safiya Hamid, Hendra Wijaya, سلمى المصري, Ali Demir, Marwa Adel, Kofi Mensah, Rehana Akter, Dilshod Umarov, Samira Lahlou, Haris Begović, Ines Amari, Yahya Sani, Latifah Omar'
    .split(',')
    .map((nickname, index) => ({ uid: 3001 + index, nickname: nickname.trim(), avatar: getAvatarUrl(index + 2) }))

const promoter: Feature = world => {
  const { team, orders, payouts } = world.promotion
  /** Only the sample user has referred other users. */
  const getTeam = (uid?: number) => (uid === 1 ? team : [])
  const getOrders = (uid?: number) => (uid === 1 ? orders : [])
  const sum = (amounts: number[]) => roundToCents(amounts.reduce((total, amount) => total + amount, 0)).toFixed(2)
  /** Groups one page of rows by month. A month can continue on the next page. */
  const paginateByMonth = <T>(rows: readonly T[], call: Call, getTime: (row: T) => number) =>
    groupByMonth(paginate(rows, call).list, getTime)

  const toMemberRow = (member: Member) => {
    const memberOrders = orders.filter(order => order.member === member)
    return {
      uid: member.uid,
      nickname: member.nickname,
      avatar: member.avatar,
      time: formatDisplayTime(member.joined),
      childCount: team.filter(({ inviter }) => inviter === member.uid).length,
      orderCount: memberOrders.length,
      numberCount: sum(memberOrders.map(({ amount }) => amount)),
      currency: SHOP_CURRENCY,
    }
  }

  /** Ranks the sample user among the other promoters, the best first. */
  function createRanking(
    type: unknown,
    getOwnScore: (since: number) => number,
    getOtherScore: (index: number) => number,
  ) {
    const days = (type as RankingPeriod) === 'month' ? 30 : 7
    const sampleUser = world.person(1)!.record
    return [
      ...OTHERS.map((other, index) => ({ ...other, score: Math.round(getOtherScore(index) * days * 10) / 100 })),
      {
        uid: 1,
        nickname: sampleUser.nickname ?? '',
        avatar: sampleUser.avatar ?? '',
        score: getOwnScore(Date.now() - days * DAY),
      },
    ].sort((one, other) => other.score - one.score)
  }
  const rankByReferrals = (type: unknown) =>
    createRanking(
      type,
      since => team.filter(({ joined }) => joined > since).length,
      index => 14 / (index + 2),
    ).map(({ score, ...who }) => ({ ...who, spreadCount: Math.ceil(score) }))
  const rankByCommission = (type: unknown) =>
    createRanking(
      type,
      since => Number(sum(orders.filter(({ at }) => at > since).map(({ commission }) => commission))),
      index => 96 / (index + 1.5),
    )

  world.addCommand(
    'payout',
    'paid|refused NUMBER: decides on what a user wants to have paid out',
    (decision, number) => {
      const waiting = payouts.filter(({ status }) => !status)
      const payout = waiting.find(({ id }) => id === Number(number))
      if (!payout || (decision !== 'paid' && decision !== 'refused'))
        return refuse(`Waiting are payouts ${waiting.map(({ id }) => id).join(', ')}`)
      payout.status = decision === 'paid' ? 1 : -1
      if (decision === 'refused')
        world.book(payout.uid, 'brokeragePrice', payout.extractPrice, 'Withdrawal refused | سحب مرفوض | 提现未通过')
      return `Payout ${number} was ${decision}`
    },
  )

  return {
    'GET promoter/summary': ({ uid }) => ({
      commissionCount: (world.person(uid)?.record.brokeragePrice ?? 0).toFixed(2),
      lastDayCount: sum(
        getOrders(uid)
          .filter(({ at }) => formatDisplayTime(at).slice(0, 10) === formatDisplayTime(Date.now() - DAY).slice(0, 10))
          .map(({ commission }) => commission),
      ),
      extractCount: sum(
        payouts.filter(payout => payout.uid === uid && payout.status === 1).map(({ extractPrice }) => extractPrice),
      ),
      currency: SHOP_CURRENCY,
    }),
    'GET promoter/payouts': call => ({
      list: paginateByMonth(
        payouts.filter(({ uid }) => uid === call.uid),
        call,
        ({ at }) => at,
      ).map(({ date, list }) => ({
        date,
        list: list.map(({ status, extractPrice, at }) => ({
          status,
          extractPrice: extractPrice.toFixed(2),
          createTime: formatDisplayTime(at),
          currency: SHOP_CURRENCY,
        })),
      })),
    }),
    'GET promoter/commissions': call => ({
      list: paginateByMonth(world.getBalanceChanges(call.uid, 'brokeragePrice'), call, ({ at }) => at).map(
        ({ date, list }) => ({
          date,
          list: list.map(entry => ({
            title: translateTitle(entry, call.language),
            type: entry.amount > 0 ? 1 : 2,
            price: Math.abs(entry.amount).toFixed(2),
            updateTime: formatDisplayTime(entry.at),
            currency: SHOP_CURRENCY,
          })),
        }),
      ),
    }),

    'GET promoter/payout/banks': () => BANKS,
    'GET promoter/payout/rules': ({ uid }) => ({
      minPrice: String(MIN_PAYOUT),
      commissionCount: (world.person(uid)?.record.brokeragePrice ?? 0).toFixed(2),
      brokenCommission: sum(
        getOrders(uid)
          .filter(({ at }) => at > Date.now() - FROZEN_DAYS * DAY)
          .map(({ commission }) => commission),
      ),
      brokenDay: FROZEN_DAYS,
      currency: SHOP_CURRENCY,
    }),
    'POST promoter/payout': ({ uid, body }) => {
      const amount = Number(body.money)
      if (!(amount >= MIN_PAYOUT)) refuse(`The least that is paid out is ${MIN_PAYOUT} ${SHOP_CURRENCY}`)
      if (amount > (world.person(uid)?.record.brokeragePrice ?? 0)) refuse('You do not have that much commission yet')
      world.book(uid, 'brokeragePrice', -amount, 'Withdrawal | سحب | 提现')
      const payout = { id: payouts.length + 1, uid: uid!, status: 0 as const, extractPrice: amount, at: Date.now() }
      payouts.unshift(payout)
      world.log(
        `Payout ${payout.id} of ${amount} ${SHOP_CURRENCY} waits for "payout paid ${payout.id}" or "payout refused ${payout.id}"`,
      )
    },

    'GET promoter/people/count': ({ uid }) => {
      const members = getTeam(uid)
      const total = members.filter(({ grade }) => !grade).length
      return { count: members.length, total, totalLevel: members.length - total }
    },
    'GET promoter/people': call => {
      const { keyword = '', grade, sortKey, isAsc } = call.query as unknown as ReferredUserQuery
      const found = getTeam(call.uid)
        .filter(member => member.grade === Number(grade) && matchesSearch(member.nickname, keyword.trim()))
        .sort((one, other) => other.joined - one.joined)
        .map(toMemberRow)
      if (sortKey && isAsc)
        found.sort((one, other) => (Number(one[sortKey]) - Number(other[sortKey])) * (isAsc === 'ASC' ? 1 : -1))
      return paginate(found, call)
    },
    'GET promoter/orders': call => {
      const orders = getOrders(call.uid)
      const counts = new Map(groupByMonth(orders, ({ at }) => at).map(({ date, list }) => [date, list.length]))
      return {
        count: orders.length,
        list: paginateByMonth(orders, call, ({ at }) => at).map(({ date, list }) => ({
          time: date,
          count: counts.get(date),
          child: list.map(({ member, commission, orderNumber, at }) => ({
            nickname: member.nickname,
            avatar: member.avatar,
            number: commission.toFixed(2),
            currency: SHOP_CURRENCY,
            ...(at % 3 ? { orderNumber } : { orderId: orderNumber }),
            time: formatDisplayTime(at),
          })),
        })),
      }
    },

    'GET promoter/rank': call => paginate(rankByReferrals(call.query.type), call).list,
    'GET promoter/commission/rank': call =>
      paginate(rankByCommission(call.query.type), call).list.map(({ nickname, avatar, score }) => ({
        nickname,
        avatar,
        brokeragePrice: score.toFixed(2),
        currency: SHOP_CURRENCY,
      })),
    'GET promoter/commission/place': ({ uid, query }) =>
      rankByCommission(query.type).findIndex(other => other.uid === uid) + 1,
  }
}

export default promoter
