/*
 * Lets users start a bargain on an offer and have friends cut its price down to the lowest one.
 * Offers, bargains and shop orders live in the world; a bargain refers to its offer directly and
 * to its order by number. Starting a bargain announces a link for friends, and each cut is added
 * through the shared `cut` function. What a user sees is derived anew from the cuts and the order
 * at each request.
 */
import { cut, friendOf, isOpen, leftOf, type Bargain, type BargainOffer } from '../bargains'
import { CURRENCY, goodsDetail, goodsOf } from '../goods'
import { BUYERS } from '../goodsReviews'
import { written } from '../ledger'
import { refuse } from '../protocol'
import { say } from '../texts'
import { pageOf, type Feature } from '../world'

const ENDED = 'This bargain has ended'

const bargain: Feature = world => {
  // The id of an offer is also the id of its goods, which is why it serves for goodsOf and
  // productId too.
  const offerOf = (id: unknown) => world.bargainOffers.find(offer => offer.id === Number(id)) ?? refuse(ENDED)
  const offered = (offer: BargainOffer, language: string) => {
    const { name, picture } = goodsOf(world.goods, offer.id)
    return { id: offer.id, title: say(name, language), image: picture, minPrice: offer.least.toFixed(2), quota: offer.quota, stopTime: offer.ends, currency: CURRENCY }
  }
  const orderOf = ({ orderNo }: Bargain) => world.shopOrders.find(({ orderId }) => orderId === orderNo)
  const hasCut = ({ cuts }: Bargain, uid?: number) => cuts.some(helper => helper.uid === uid)

  /** Returns the status of a bargain for the given user; see `standOf` in the app. */
  function statusOf(bargain: Bargain | undefined, uid: number) {
    // A user without a bargain gets the same status as an owner who has not cut yet.
    if (!bargain) return 1
    const isDone = !leftOf(bargain)
    // For the owner, the latest stage wins: 9 order paid, 8 ordered, 4 price fully cut, 3 own cut
    // made, 1 own cut still to come.
    if (bargain.uid === uid) return orderOf(bargain)?.paid ? 9 : bargain.orderNo ? 8 : isDone ? 4 : hasCut(bargain, uid) ? 3 : 1
    // Comes before the test for a finished bargain, so a helper keeps status 6 after the last cut.
    if (hasCut(bargain, uid)) return 6
    // For others: 4 nothing left to cut, 7 already helped in another bargain on this offer, 5 free
    // to help.
    return isDone ? 4 : world.bargains.some(other => other.offer === bargain.offer && hasCut(other, uid)) ? 7 : 5
  }

  world.onWord('cut', 'NUMBER: a friend cuts the price in this bargain', number => {
    const found = world.bargains.find(({ id }) => id === Number(number)) ?? refuse(`There are bargains ${world.bargains.map(({ id }) => id).join(', ')}`)
    const friend = friendOf(found)
    // The cut is made while the message is put together, so the amount left already takes it into
    // account.
    return `${friend.nickname} has cut ${cut(found, friend)} ${CURRENCY}, ${leftOf(found)} are left`
  })

  return {
    'GET bargain/list': call => {
      const { list, ...page } = pageOf(world.bargainOffers, call)
      return { ...page, list: list.map(offer => offered(offer, call.language)) }
    },
    'GET bargain/header': ({ language }) => ({
      bargainTotal: 846 + world.bargains.filter(one => !leftOf(one)).length,
      bargainSuccessList: BUYERS.map(({ nickname, avatar }, index) => ({ nickName: nickname, avatar, title: say(world.goods[index * 3]!.name, language) })),
    }),
    'GET bargain/detail': ({ query, language }) => {
      const offer = offerOf(query.id)
      const { productInfo } = goodsDetail(goodsOf(world.goods, offer.id), language, false)
      return {
        ...offered(offer, language),
        price: offer.price.toFixed(2),
        unitName: productInfo.unitName,
        sales: 12 + (offer.id % 40),
        content: productInfo.content,
        attrValueId: offer.variantId,
        productId: offer.id,
      }
    },
    'GET bargain/user': ({ query, uid }) => {
      const offer = offerOf(query.bargainId)
      const wanted = Number(query.bargainUserId)
      // With bargainUserId, as in a friend's link, exactly that bargain is looked up; otherwise it
      // is the user's own. New bargains are put in front, so this finds the latest.
      const found = world.bargains.find(one => one.offer === offer && (wanted ? one.id === wanted : one.uid === uid))
      if (wanted && !found) refuse(ENDED)
      const whole = offer.price - offer.least
      // With a price of 100, a lowest price of 20 and 30 cut, whole is 80 and left is 50. The
      // answer is then 30.00 cut, 50.00 to go and 37 percent, rounded down from 37.5. The price
      // must be above the lowest one, or the division is by zero.
      const left = found ? leftOf(found) : whole
      return {
        bargainStatus: statusOf(found, uid!),
        storeBargainUserId: found?.id ?? 0,
        alreadyPrice: (whole - left).toFixed(2),
        surplusPrice: left.toFixed(2),
        bargainPercent: Math.floor((1 - left / whole) * 100),
        userHelpList: found?.cuts.map(({ nickname, avatar, at, amount }) => ({ nickname, avatar, addTimeStr: written(at), price: amount.toFixed(2) })) ?? [],
      }
    },

    'POST bargain/start': ({ body, uid, headers }) => {
      const offer = offerOf(body.bargainId)
      if (!isOpen({ offer })) refuse(ENDED)
      const begun = world.bargains.find(one => one.offer === offer && one.uid === uid && !one.orderNo)
      // Starting again returns the running bargain, so a user has one per offer until it is
      // ordered.
      if (begun) return { storeBargainUserId: begun.id }
      // The length serves as a counter, so ids stay unique only as long as no bargain is removed
      // from the list.
      const started: Bargain = { id: world.bargains.length + 1, offer, uid: uid!, cuts: [] }
      world.bargains.unshift(started)
      world.say(
        `Friends help with bargain ${started.id} here: ${headers.get('origin') ?? ''}/#/pages/activity/goods_bargain_details/index?id=${offer.id}&startBargainUid=${uid}&storeBargainId=${started.id}`,
      )
      return { storeBargainUserId: started.id }
    },
    'POST bargain/help': ({ body, uid }) => {
      // Bargain, offer and owner must all fit together, as they do in the link from bargain/start.
      const found =
        world.bargains.find(({ id, offer, uid: owner }) => id === Number(body.bargainUserId) && offer.id === Number(body.bargainId) && owner === Number(body.bargainUserUid)) ??
        refuse(ENDED)
      if (!isOpen(found)) refuse(ENDED)
      if (hasCut(found, uid)) refuse('You have cut this price already')
      if (found.uid !== uid && statusOf(found, uid!) === 7) refuse('You have already helped another friend with this')
      const { nickname = '', avatar = '' } = world.person(uid)!.record
      return { bargainPrice: cut(found, { uid, nickname, avatar }).toFixed(2) }
    },

    'GET bargain/record': call => {
      const { list, ...page } = pageOf(
        world.bargains.filter(({ uid }) => uid === call.uid),
        call,
      )
      return {
        ...page,
        list: list.map(one => {
          // Here surplusPrice is the price reached so far, unlike in bargain/user: a lowest price
          // of 20 with 50 left gives 70.00. The status has its own scale: 3 fully cut, 1 still
          // open, 2 ended before that. An order number without a matching order means that the
          // order was deleted.
          const left = leftOf(one)
          return {
            ...offered(one.offer, call.language),
            bargainUserId: one.id,
            status: !left ? 3 : isOpen(one) ? 1 : 2,
            surplusPrice: (one.offer.least + left).toFixed(2),
            isOrder: Boolean(one.orderNo),
            isPay: orderOf(one)?.paid ?? false,
            isDel: Boolean(one.orderNo) && !orderOf(one),
            orderNo: one.orderNo ?? '',
          }
        }),
      }
    },
  }
}

export default bargain
