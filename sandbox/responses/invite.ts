/*
 * Covers inviting friends and sending feedback. The invitation totals come from
 * getInvitationTotals, the posters from a constant table in the caller's language. Feedback is
 * only written to the log, where a missing list of images counts as 0 pictures.
 */
import { getBannerUrl } from '../banners'
import { getInvitationTotals } from '../friends'
import { allowGuests, type Feature } from '../world'

/** Each row: icon, title and line. */
const POSTERS = [
  ['wrapped-gift', 'Join me | انضم إليّ | 和我一起', '50 points to start with | 50 نقطة للبداية | 注册即得50积分'],
  [
    'mosque',
    'Travel halal | سافر حلالًا | 清真旅行',
    'Tables, tours and prayer rooms | مطاعم وجولات ومصليات | 餐厅、行程与礼拜室',
  ],
  [
    'shopping-bags',
    'Shop with care | تسوّق باطمئنان | 安心购物',
    'One scan tells what is in it | مسح واحد يخبرك بالمكونات | 一扫便知成分',
  ],
] as const

const invite: Feature = world => ({
  'GET user/invite': ({ uid }) => {
    // The totals are worked out on each request, so new friends show up without any update here.
    const { friends, points } = getInvitationTotals(world, uid)
    return {
      currentIntegral: points,
      invitedCount: friends,
      maxInviteCount: 30,
      inviteCode: world.person(uid)?.inviteCode,
    }
  },
  'GET user/spread/banner': ({ language }) =>
    POSTERS.map(([icon, title, line]) => ({ pic: getBannerUrl(language, icon, title, line) })),

  'POST user/feedback': allowGuests(({ body: { title, content, contact, images } }) => {
    world.log(`Feedback from ${contact}: ${title}. ${content} (${images?.length ?? 0} pictures)`)
  }),
})

export default invite
