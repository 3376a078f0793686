/*
 * Serves the profile of the signed-in user and the actions on the account: editing, signing out,
 * marking things, clearing data and leaving. Edits are written onto the record that `getRecord`
 * finds. Sessions are entries of `world.tokens`, and favourites and follows are text keys in
 * `world.marked`, which the trade and travel handlers look up.
 */
import { getProfileMenu } from '../profileMenu'
import { refuse } from '../protocol'
import { getBannerUrl } from '../banners'
import type { Feature } from '../world'

/** Each row: icon, title, line and web page. */
const BANNERS = [
  [
    'crescent-moon',
    'Ramadan guide | دليل رمضان | 斋月指南',
    'Iftar tables and prayer times | موائد الإفطار ومواقيت الصلاة | 开斋餐与礼拜时间',
    'www.tesmira.example/ramadan',
  ],
  [
    'luggage',
    'Umrah made easy | عمرة بلا عناء | 轻松副朝',
    'What to pack, where to stay | ماذا تحزم وأين تقيم | 行装与住宿建议',
    'www.tesmira.example/umrah',
  ],
] as const

const user: Feature = world => {
  const getRecord = (uid?: number) => world.person(uid)?.record ?? refuse('There is no such user')
  // Removes all tokens of the user, as one user may hold several. A `Map` allows entries to be
  // deleted while it is being iterated.
  const signOut = (uid?: number) => {
    for (const [token, owner] of world.tokens) if (owner === uid) world.tokens.delete(token)
  }

  return {
    'GET user': ({ uid }) => getRecord(uid),
    'POST user/edit': ({ uid, body: { nickname, avatar } }) => {
      // `Object.assign` ignores empty values, so a field that is missing or empty keeps what is
      // stored.
      Object.assign(getRecord(uid), nickname && { nickname }, avatar && { avatar })
    },
    'POST user/company/edit': ({ uid, body: { businessType } }) => {
      // The refusal happens while the new object is being built, so nothing has been written by
      // then.
      Object.assign(getRecord(uid), { businessType: businessType || refuse('Please choose a business type') })
    },
    'POST user/logout': ({ headers }) => {
      // Ends only the session of this request; other tokens of the user stay valid.
      world.tokens.delete(headers.get('Authori-zation') ?? '')
    },
    'GET user/menu': ({ uid, language }) => ({
      routine_my_menus: getProfileMenu(language, world.person(uid)?.record.isPromoter),
      routine_my_banner: BANNERS.map(([icon, title, line, url]) => ({
        pic: getBannerUrl(language, icon, title, line),
        url,
      })),
    }),
    'GET user/service/list': () => [{ uid: 900, nickname: 'Tesmira Support', avatar: '/static/logo.png' }],

    'POST user/language': () => null,
    'POST user/spread/bind': () => null,
    'POST user/shipping-country': () => null,
    'POST user/currency': () => null,
    'POST user/action': ({ uid, body }) => {
      // Other action types are accepted without any effect. Marking the same thing twice changes
      // nothing, since the marks are a set.
      if (['FAVORITE', 'FOLLOW'].includes(body.actionType))
        world.marked.add(`${uid}:${body.targetType}:${body.targetId}`)
    },
    'POST user/action/cancel': ({ uid, body }) => {
      world.marked.delete(`${uid}:${body.targetType}:${body.targetId}`)
    },
    'POST user/data/delete': ({ uid }) => {
      // Clears these values, but the account and its sessions remain.
      Object.assign(getRecord(uid), { integral: 0, couponCount: 0, collectCount: 0, signature: '' })
    },
    'POST user/deactivate': ({ uid }) => {
      world.people.splice(
        world.people.findIndex(person => person.record.uid === uid),
        1,
      )
      // Without this, tokens would still point to a user who is gone.
      signOut(uid)
    },
  }
}

export default user
