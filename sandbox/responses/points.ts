import { groupByMonth, translateTitle, formatDisplayTime } from '../ledger'
import { refuse } from '../protocol'
import { isToday, createNextCheckIn, CHECK_IN_REWARDS, getCheckInTitle, getStreak, type CheckIn } from '../checkIns'
import { paginate, type Feature } from '../world'

const points: Feature = world => {
  const getCheckIns = (uid?: number) => world.signIns.filter(checkIn => checkIn.uid === uid)
  const toRow = (checkIn: CheckIn, language: string) => ({
    title: translateTitle({ title: getCheckInTitle(checkIn) }, language),
    createDay: formatDisplayTime(checkIn.at).slice(0, 10),
    number: checkIn.points,
  })

  return {
    'GET integral/user': ({ uid }) => {
      const integral = world.person(uid)?.record.integral ?? 0
      const deductionIntegral = -world
        .getBalanceChanges(uid, 'integral')
        .reduce((sum, { amount }) => sum + Math.min(0, amount), 0)
      const frozenIntegral = uid === 1 ? 50 : 0
      return { integral, deductionIntegral, frozenIntegral, sumIntegral: integral + deductionIntegral + frozenIntegral }
    },
    'GET integral/list': call => {
      const page = paginate(world.getBalanceChanges(call.uid, 'integral'), call)
      return {
        ...page,
        list: page.list.map(entry => ({
          title: translateTitle(entry, call.language),
          updateTime: formatDisplayTime(entry.at),
          type: entry.amount > 0 ? 1 : 2,
          integral: Math.abs(entry.amount),
        })),
      }
    },

    'GET user/sign/config': () => CHECK_IN_REWARDS.map((integral, index) => ({ day: index + 1, integral })),
    'POST user/sign/user': ({ uid }) => {
      const checkIns = getCheckIns(uid)
      return {
        integral: world.person(uid)?.record.integral ?? 0,
        sumSignDay: checkIns.length,
        signNum: getStreak(checkIns[0]),
        isDaySign: checkIns.some(isToday),
      }
    },
    'GET user/sign/list': call => ({
      list: paginate(getCheckIns(call.uid), call).list.map(checkIn => toRow(checkIn, call.language)),
    }),
    'GET user/sign/month': call => {
      const months = groupByMonth(getCheckIns(call.uid), ({ at }) => at).map(({ date, list }) => ({
        month: date,
        list: list.map(checkIn => toRow(checkIn, call.language)),
      }))
      return { list: paginate(months, call).list }
    },
    'POST user/sign/integral': ({ uid }) => {
      const checkIns = getCheckIns(uid)
      if (checkIns.some(isToday)) refuse('You have signed in today already')
      const checkIn = createNextCheckIn(uid!, checkIns[0])
      world.signIns.unshift(checkIn)
      for (const holding of ['integral', 'experience'] as const)
        world.book(uid, holding, checkIn.points, getCheckInTitle(checkIn))
      return { integral: checkIn.points }
    },
  }
}

export default points
