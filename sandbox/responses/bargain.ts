/*
 * Lets users start a bargain on an offer and friends cut its price towards the lowest one. A
 * `Bargain` holds its offer, owner and cuts, and what is left to cut comes from
 * `getRemainingAmount`. Starting adds a bargain to `world.bargains`, helping and the `cut` command
 * lower the price through `cutPrice`, and the user and record requests report the outcome. Offers
 * are compared by object identity, so a bargain must hold the very offer from
 * `world.bargainOffers`, not a copy.
 */
import {
  cutPrice,
  getNextFriend,
  isBargainOpen,
  getRemainingAmount,
  type Bargain,
  type BargainOffer,
} from '../bargains'
import { SHOP_CURRENCY, toProductDetail, findProduct } from '../goods'
import { SAMPLE_BUYERS } from '../goodsReviews'
import { formatDisplayTime } from '../ledger'
import { refuse } from '../protocol'
import { translate } from '../texts'
import { paginate, type Feature } from '../world'

const ENDED = 'This bargain has ended'

const bargain: Feature = world => {
  const findOffer = (id: unknown) => world.bargainOffers.find(offer => offer.id === Number(id)) ?? refuse(ENDED)
  const toOfferRow = (offer: BargainOffer, language: string) => {
    // An offer shares its id with its product, which is why `offer.id` finds the goods.
    const { name, picture } = findProduct(world.goods, offer.id)
    return {
      id: offer.id,
      title: translate(name, language),
      image: picture,
      minPrice: offer.lowestPrice.toFixed(2),
      quota: offer.quota,
      stopTime: offer.ends,
      currency: SHOP_CURRENCY,
    }
  }
  const findOrder = ({ orderNo }: Bargain) => world.shopOrders.find(({ orderId }) => orderId === orderNo)
  const hasCut = ({ cuts }: Bargain, uid?: number) => cuts.some(helper => helper.uid === uid)

  /** Returns the status of a bargain for the given user; see `getBargainStatus` in the app. */
  function getStatus(bargain: Bargain | undefined, uid: number) {
    if (!bargain) return 1
    const isDone = !getRemainingAmount(bargain)
    // The latest stage wins for the owner: 9 with a paid order, 8 with any other order number, 4
    // when nothing is left to cut, 3 after the owner's own cut, otherwise 1.
    if (bargain.uid === uid)
      return findOrder(bargain)?.paid ? 9 : bargain.orderNo ? 8 : isDone ? 4 : hasCut(bargain, uid) ? 3 : 1
    if (hasCut(bargain, uid)) return 6
    // A finished bargain gives 4 even to someone who helped elsewhere. Otherwise 7 means a cut in
    // another bargain on the same offer, their own included, and 5 means none.
    return isDone ? 4 : world.bargains.some(other => other.offer === bargain.offer && hasCut(other, uid)) ? 7 : 5
  }

  world.addCommand('cut', 'NUMBER: a friend cuts the price in this bargain', number => {
    const found =
      world.bargains.find(({ id }) => id === Number(number)) ??
      refuse(`There are bargains ${world.bargains.map(({ id }) => id).join(', ')}`)
    const friend = getNextFriend(found)
    return `${friend.nickname} has cut ${cutPrice(found, friend)} ${SHOP_CURRENCY}, ${getRemainingAmount(found)} are left`
  })

  return {
    'GET bargain/list': call => {
      const { list, ...page } = paginate(world.bargainOffers, call)
      return { ...page, list: list.map(offer => toOfferRow(offer, call.language)) }
    },
    'GET bargain/header': ({ language }) => ({
      bargainTotal: 846 + world.bargains.filter(bargain => !getRemainingAmount(bargain)).length,
      bargainSuccessList: SAMPLE_BUYERS.map(({ nickname, avatar }, index) => ({
        nickName: nickname,
        avatar,
        title: translate(world.goods[index * 3]!.name, language),
      })),
    }),
    'GET bargain/detail': ({ query, language }) => {
      const offer = findOffer(query.id)
      const { productInfo } = toProductDetail(findProduct(world.goods, offer.id), language, false)
      return {
        ...toOfferRow(offer, language),
        price: offer.price.toFixed(2),
        unitName: productInfo.unitName,
        sales: 12 + (offer.id % 40),
        content: productInfo.content,
        attrValueId: offer.variantId,
        productId: offer.id,
      }
    },
    'GET bargain/user': ({ query, uid }) => {
      const offer = findOffer(query.bargainId)
      const wantedId = Number(query.bargainUserId)
      // Without a usable bargainUserId, the caller's own bargain on this offer is taken, and not
      // having one is fine: the reply then shows nothing cut.
      const found = world.bargains.find(
        bargain => bargain.offer === offer && (wantedId ? bargain.id === wantedId : bargain.uid === uid),
      )
      if (wantedId && !found) refuse(ENDED)
      const maxReduction = offer.price - offer.lowestPrice
      // With a price of 100 and a lowest price of 60, 40 can be cut; if 10 remain, the reply says
      // 30.00 cut, 10.00 left and 75 percent.
      const remaining = found ? getRemainingAmount(found) : maxReduction
      return {
        bargainStatus: getStatus(found, uid!),
        storeBargainUserId: found?.id ?? 0,
        alreadyPrice: (maxReduction - remaining).toFixed(2),
        surplusPrice: remaining.toFixed(2),
        bargainPercent: Math.floor((1 - remaining / maxReduction) * 100),
        userHelpList:
          found?.cuts.map(({ nickname, avatar, at, amount }) => ({
            nickname,
            avatar,
            addTimeStr: formatDisplayTime(at),
            price: amount.toFixed(2),
          })) ?? [],
      }
    },

    'POST bargain/start': ({ body, uid, headers }) => {
      const offer = findOffer(body.bargainId)
      if (!isBargainOpen({ offer })) refuse(ENDED)
      // Starting again returns the existing bargain, but one with an order number no longer
      // counts, so a new one may follow.
      const existing = world.bargains.find(
        bargain => bargain.offer === offer && bargain.uid === uid && !bargain.orderNo,
      )
      if (existing) return { storeBargainUserId: existing.id }
      // Ids follow the length of the list, so bargains must stay in it, or an id could repeat.
      const started: Bargain = { id: world.bargains.length + 1, offer, uid: uid!, cuts: [] }
      world.bargains.unshift(started)
      // The link carries the offer, owner and bargain ids, the three values bargain/help compares.
      world.log(
        `Friends help with bargain ${started.id} here: ${headers.get('origin') ?? ''}/#/pages/activity/goods_bargain_details/index?id=${offer.id}&startBargainUid=${uid}&storeBargainId=${started.id}`,
      )
      return { storeBargainUserId: started.id }
    },
    'POST bargain/help': ({ body, uid }) => {
      const found =
        world.bargains.find(
          ({ id, offer, uid: owner }) =>
            id === Number(body.bargainUserId) &&
            offer.id === Number(body.bargainId) &&
            owner === Number(body.bargainUserUid),
        ) ?? refuse(ENDED)
      if (!isBargainOpen(found)) refuse(ENDED)
      if (hasCut(found, uid)) refuse('You have cut this price already')
      // Owners skip this check, so helping a friend first doesn't stop them from cutting their own
      // bargain.
      if (found.uid !== uid && getStatus(found, uid!) === 7) refuse('You have already helped another friend with this')
      const { nickname = '', avatar = '' } = world.person(uid)!.record
      return { bargainPrice: cutPrice(found, { uid, nickname, avatar }).toFixed(2) }
    },

    'GET bargain/record': call => {
      const { list, ...page } = paginate(
        world.bargains.filter(({ uid }) => uid === call.uid),
        call,
      )
      return {
        ...page,
        list: list.map(bargain => {
          // Unlike in bargain/user, `surplusPrice` here is the current price: a lowest price of 60
          // plus 10 remaining gives 70.00. A fully cut bargain has status 3 even after it has
          // closed.
          const remaining = getRemainingAmount(bargain)
          return {
            ...toOfferRow(bargain.offer, call.language),
            bargainUserId: bargain.id,
            status: !remaining ? 3 : isBargainOpen(bargain) ? 1 : 2,
            surplusPrice: (bargain.offer.lowestPrice + remaining).toFixed(2),
            isOrder: Boolean(bargain.orderNo),
            isPay: findOrder(bargain)?.paid ?? false,
            isDel: Boolean(bargain.orderNo) && !findOrder(bargain),
            orderNo: bargain.orderNo ?? '',
          }
        }),
      }
    },
  }
}

export default bargain
