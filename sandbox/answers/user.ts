/*
 * Answers the account pages from the live records in `world.people`: a change made here is visible
 * wherever the same record is read. Logging out ends one session, while deactivating removes the
 * person and then all their tokens.
 */
import { profileMenu } from '../profileMenu'
import { refuse } from '../protocol'
import type { Feature } from '../world'

const user: Feature = world => {
  const record = (uid?: number) => world.person(uid)?.record ?? refuse('There is no such user')
  const signOut = (uid?: number) => {
    // A user may hold several tokens. Deleting from a Map while looping over it is well defined,
    // so no copy is needed.
    for (const [token, owner] of world.tokens) if (owner === uid) world.tokens.delete(token)
  }

  return {
    'GET user': ({ uid }) => record(uid),
    'POST user/edit': ({ uid, body: { nickname, avatar } }) => {
      // An empty or missing value contributes nothing to `Object.assign`, so the old nickname or
      // avatar stays.
      Object.assign(record(uid), nickname && { nickname }, avatar && { avatar })
    },
    'POST user/logout': ({ headers }) => {
      world.tokens.delete(headers.get('Authori-zation') ?? '')
    },
    'GET user/menu': ({ language }) => ({
      routine_my_menus: profileMenu(language),
      routine_my_banner: [
        { pic: '/pictures/place/ramadan.svg', url: 'www.tesmira.example/ramadan' },
        { pic: '/pictures/food/app.svg', url: 'www.tesmira.example/app' },
      ],
    }),
    'GET user/service/list': () => [{ uid: 900, nickname: 'Tesmira Support', avatar: '/static/logo.png' }],

    'POST user/language': () => null,
    'POST user/spread/bind': () => null,
    'POST user/shipping-country': () => null,
    'POST user/currency': () => null,
    'POST user/action': () => null,
    'POST user/action/cancel': () => null,
    'POST user/data/delete': ({ uid }) => {
      Object.assign(record(uid), { integral: 0, couponCount: 0, collectCount: 0, signature: '' })
    },
    'POST user/deactivate': ({ uid }) => {
      world.people.splice(world.people.findIndex(person => person.record.uid === uid), 1)
      signOut(uid)
    },
  }
}

export default user
