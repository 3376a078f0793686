/*
 * Answers for a user's points and daily sign-ins. Balances come from the person's record and the
 * history from the ledger entries, while signing in adds to the shared `world.signIns` and books
 * the reward through `world.book`. Streaks and the next reward are worked out from a user's first
 * sign-in in that list, so it has to stay newest first.
 */
import { byMonth, titleOf, written } from '../ledger'
import { refuse } from '../protocol'
import { isToday, nextSignIn, REWARDS, signInTitle, streakOf, type SignIn } from '../signIns'
import { pageOf, type Feature } from '../world'

const points: Feature = world => {
  const signInsOf = (uid?: number) => world.signIns.filter(signIn => signIn.uid === uid)
  const row = (signIn: SignIn, language: string) => ({
    title: titleOf({ title: signInTitle(signIn) }, language),
    createDay: written(signIn.at).slice(0, 10),
    number: signIn.points,
  })

  return {
    'GET integral/user': ({ uid }) => {
      const integral = world.person(uid)?.record.integral ?? 0
      // Spending is booked as negative amounts. `Math.min(0, amount)` skips earnings, and the
      // minus sign makes the total positive: entries of 10, -4 and -6 give 10.
      const deductionIntegral = -world.entriesOf(uid, 'integral').reduce((sum, { amount }) => sum + Math.min(0, amount), 0)
      const frozenIntegral = uid === 1 ? 50 : 0
      return { integral, deductionIntegral, frozenIntegral, sumIntegral: integral + deductionIntegral + frozenIntegral }
    },
    'GET integral/list': call => {
      const page = pageOf(world.entriesOf(call.uid, 'integral'), call)
      return {
        ...page,
        list: page.list.map(entry => ({ title: titleOf(entry, call.language), updateTime: written(entry.at), type: entry.amount > 0 ? 1 : 2, integral: Math.abs(entry.amount) })),
      }
    },

    'GET user/sign/config': () => REWARDS.map((integral, index) => ({ day: index + 1, integral })),
    'POST user/sign/user': ({ uid }) => {
      const mine = signInsOf(uid)
      return { integral: world.person(uid)?.record.integral ?? 0, sumSignDay: mine.length, signNum: streakOf(mine[0]), isDaySign: mine.some(isToday) }
    },
    'GET user/sign/list': call => ({ list: pageOf(signInsOf(call.uid), call).list.map(signIn => row(signIn, call.language)) }),
    'GET user/sign/month': call => {
      // Grouped before paging, so a page counts months rather than sign-ins and no month is split
      // between two pages.
      const months = byMonth(signInsOf(call.uid), ({ at }) => at).map(({ date, list }) => ({ month: date, list: list.map(signIn => row(signIn, call.language)) }))
      return { list: pageOf(months, call).list }
    },
    'POST user/sign/integral': ({ uid }) => {
      const mine = signInsOf(uid)
      if (mine.some(isToday)) refuse('You have signed in today already')
      const signIn = nextSignIn(uid!, mine[0])
      // Added at the front because `mine[0]` is taken as the latest sign-in, here and for the
      // streak.
      world.signIns.unshift(signIn)
      for (const holding of ['integral', 'experience'] as const) world.book(uid, holding, signIn.points, signInTitle(signIn))
      return { integral: signIn.points }
    },
  }
}

export default points
