/*
 * Lists talents by type and takes applications to become one. The talents are parsed once from a
 * text table; applications are kept in memory, one per user, and count as approved after a fixed
 * time, without anybody deciding.
 */
import type { Talent, TalentApplication, TalentType } from '../../src/api/kol'
import { correspondents } from '../correspondents'
import type { Feature } from '../world'

/** Each row: name of correspondents.ts | type | rank | fans, likes, posts, restaurants */
const rows = `
Hana Suzuki | FOOD | 90 | 128400 932000 412 38
Aisyah Tan | FOOD | 95 | 86200 640100 286 21
马国强 | FOOD | 70 | 15300 88400 97 6
Karim Haddad | FOOD | 40 | 9100 41700 64 12
Rohan Khan | FOOD | 12 | 480 1900 8 0
Siti Nurhaliza Tours | TRAVEL | 80 | 54800 310500 204 17
Noura Al Harbi | TRAVEL | 88 | 71900 402300 158 9
Dewi Lestari | TRAVEL | 30 | 6200 22800 51 4
Sarah Bennett | BUYER | 60 | 4300 9800 46 2
Umar Farouk | BUYER | 20 | 1200 3100 12 0
Fatima Zahra Alaoui | SUPPLY | 75 | 18700 96400 133 0
Yusuf Mansoor | SUPPLY | 50 | 7400 25600 71 3`

const talents = rows
  .trim()
  .split('\n')
  .map((row): Talent => {
    // "Hana Suzuki | FOOD | 90 | 128400 932000 412 38" gives rank 90, 128400 fans, 932000 likes,
    // 412 posts and 38 restaurants.
    const [name = '', type, rank, counts = ''] = row.split('|').map(part => part.trim())
    // Each name in the table must match a nickname in correspondents exactly, or loading this
    // module fails.
    const { uid: userId, avatar } = correspondents.find(({ nickname }) => nickname === name)!
    const [fansCount, likesCount, postsCount, restaurantCount] = counts.split(' ').map(Number)
    return {
      userId,
      name,
      avatar,
      type,
      status: 1,
      rank: Number(rank),
      fansCount,
      likesCount,
      postsCount,
      restaurantCount,
    }
  })

/** Applications use different names for two types. */
const TYPE_IN_LIST: Partial<Record<string, TalentType>> = {
  FOOD: 'FOOD',
  TRAVEL: 'TRAVEL',
  TRADE_BUYER: 'BUYER',
  TRADE_SUPPLY: 'SUPPLY',
}
/**
 * Two minutes.
 */
const REVIEW_DURATION_MS = 120_000

const kol: Feature = world => {
  // Applying again replaces the entry and starts the waiting time anew.
  const applications = new Map<number, { type?: TalentType; time: number }>()

  return {
    'GET kol/list': ({ uid, query }) => {
      // The user's own entry comes first. While pending (status 0) it passes the filter for every
      // type; once approved it appears only under its own type, like the talents.
      const ownApplication = applications.get(uid!)
      const { nickname: name, avatar } = world.person(uid)!.record
      const isApproved = ownApplication && Date.now() - ownApplication.time > REVIEW_DURATION_MS
      return [
        ...(ownApplication
          ? [{ userId: uid, name, avatar, type: ownApplication.type, status: isApproved ? 1 : 0, rank: 0 }]
          : []),
        ...talents,
      ].filter(({ type, status }) => status === 0 || type === query.type)
    },
    'POST kol/apply': ({ uid, body }) => {
      const { type } = body as unknown as TalentApplication
      applications.set(uid!, { type: TYPE_IN_LIST[type], time: Date.now() })
    },
  }
}

export default kol
