/*
 * Answers the group buying screens, from the list of offers down to a single group. Offers are
 * ordinary goods for which isGroupBuy holds, and the id of the goods is the cid of their groups.
 * Prices are computed from the goods on each request, and the state of a group follows from its
 * members, the places still missing and its end time, so nothing is changed here.
 */
import { banner } from '../banners'
import { choicesOf, CURRENCY, goodsDetail, goodsOf, stockOf } from '../goods'
import { BUYERS } from '../goodsReviews'
import { groupPrice, isGroupBuy, membersOf, missingIn, ONCE, QUOTA, sizeOf } from '../groups'
import { refuse } from '../protocol'
import { say } from '../texts'
import { open, pageOf, type Feature } from '../world'

/**
 * What to draw, the title and the line below it, with the texts in English, Arabic and Chinese.
 */
const BANNERS = [
  ['teapot', 'Tea for two | شاي لاثنين | 一起喝茶', 'Cheaper together | أوفر معاً | 拼团更划算'],
  ['wrapped-gift', 'Buy with friends | تسوّق مع الأصدقاء | 和朋友一起买', 'Pay a quarter less | وفّروا الربع | 立省四分之一'],
] as const

const combination: Feature = world => {
  // Goods that exist but are not offered as a group buy are refused as ended.
  const find = (id: unknown) => {
    const of = goodsOf(world.goods, id)
    return isGroupBuy(of) ? of : refuse('This group buy has ended')
  }
  // A group is open while it has time left, at least one member and free places.
  const inProgress = (cid: number) => world.groups.filter(group => group.cid === cid && group.ends > Date.now() && membersOf(world, group).length && missingIn(world, group))
  // The end time does not matter here: a full group stays complete after it.
  const complete = (cid: number) => world.groups.filter(group => group.cid === cid && !missingIn(world, group))

  return {
    'GET combination/header': open(({ language }) => ({
      avatarList: BUYERS.flatMap(({ avatar }) => avatar || []),
      bannerList: BANNERS.map(([thing, title, line]) => ({ value: banner(language, thing, title, line) })),
      totalPeople: 1268 + world.shopOrders.filter(({ pinkId }) => pinkId).length,
    })),
    'GET combination/list': open(call => {
      const { list, ...page } = pageOf(world.goods.filter(isGroupBuy), call)
      return {
        ...page,
        list: list.map(({ id, name, picture, price }) => ({
          id,
          title: say(name, call.language),
          image: picture,
          price: String(groupPrice(price)),
          otPrice: String(price),
          currency: CURRENCY,
          people: sizeOf(id),
        })),
      }
    }),

    'GET combination/detail/:id': ({ params, uid, language }) => {
      const of = find(params.id)
      // Marks are kept as keys of person, kind and id, such as 5:PRODUCT:12.
      const { productInfo, userCollect } = goodsDetail(of, language, world.marked.has(`${uid}:PRODUCT:${of.id}`))
      const done = complete(of.id)
      // With 2 complete groups of 3 people, pinkOkSum is (2 + 3) * 3 = 15. The added 3 stands for
      // the buyers appended to pinkOkList.
      const people = sizeOf(of.id)
      return {
        storeCombination: {
          ...productInfo,
          productId: of.id,
          price: String(groupPrice(of.price)),
          otPrice: String(of.price),
          people,
          onceNum: ONCE,
          quota: Math.min(QUOTA, stockOf(of)),
          quotaShow: QUOTA,
        },
        userCollect,
        ...choicesOf(of, language, ({ price, stock }) => ({ price: String(groupPrice(price)), quota: Math.min(QUOTA, stock), quotaShow: QUOTA })),
        pinkList: inProgress(of.id).map(group => {
          // inProgress has dropped groups without members, so the first one exists.
          const { nickname, avatar } = membersOf(world, group)[0]!
          return { id: group.id, nickname, avatar, count: missingIn(world, group), stopTime: group.ends }
        }),
        pinkOkList: [...done.map(group => membersOf(world, group)[0]!), ...BUYERS.slice(0, 3)].map(({ nickname }) => ({ nickname })),
        pinkOkSum: String((done.length + 3) * people),
      }
    },

    'GET combination/pink/:id': open(({ params, uid, language }) => {
      const group = world.groups.find(({ id }) => id === Number(params.id)) ?? refuse('This group is not there any more')
      // Goes through find, so a group is refused once its goods are no longer a group buy.
      const { name, picture, price } = find(group.cid)
      const members = membersOf(world, group)
      const goods = { storeName: say(name, language), image: picture, price: String(groupPrice(price)), otPrice: String(price), currency: CURRENCY }
      // some groups are returned with as few fields as possible
      if (group.isSilent) return { storeCombination: { image: picture } }
      // Without a uid, isJoined is false even if a member has none either.
      return {
        storeCombination: goods,
        cid: group.cid,
        count: missingIn(world, group),
        stopTime: group.ends,
        userList: members.map(({ nickname, avatar }) => ({ nickname, avatar })),
        isJoined: uid !== undefined && members.some(member => member.uid === uid),
      }
    }),
  }
}

export default combination
