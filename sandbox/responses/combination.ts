/*
 * Serves group purchases: the header, the list of products, the details of one product and the
 * state of one group. Products come from world.goods and groups from world.groups, joined by the
 * group's cid, which holds a product id. Whether a group is open or complete is worked out on each
 * request from its members and end time. Nothing here changes the world.
 */
import { getBannerUrl } from '../banners'
import { toProductOptions, SHOP_CURRENCY, toProductDetail, findProduct, getTotalStock } from '../goods'
import { SAMPLE_BUYERS } from '../goodsReviews'
import {
  getGroupPrice,
  hasGroupPurchase,
  getMembers,
  countMissingMembers,
  MAX_QUANTITY_PER_ORDER,
  MAX_GROUP_STOCK,
  getGroupSize,
} from '../groups'
import { refuse } from '../protocol'
import { translate } from '../texts'
import { allowGuests, paginate, type Feature } from '../world'

/**
 * Each row holds an icon, a title and a line. The texts contain three languages, and getBannerUrl
 * gets them together with the language.
 */
const BANNERS = [
  ['teapot', 'Tea for two | شاي لاثنين | 一起喝茶', 'Cheaper together | أوفر معاً | 拼团更划算'],
  [
    'wrapped-gift',
    'Buy with friends | تسوّق مع الأصدقاء | 和朋友一起买',
    'Pay a quarter less | وفّروا الربع | 立省四分之一',
  ],
] as const

const combination: Feature = world => {
  // Both detail responses go through this check, so a product without a group purchase is refused
  // before any price is worked out.
  const findGroupProduct = (id: unknown) => {
    const product = findProduct(world.goods, id)
    return hasGroupPurchase(product) ? product : refuse('This group buy has ended')
  }
  // An open group has not reached its end time, has at least one member and still misses some. The
  // response relies on there being a first member.
  const getOpenGroups = (cid: number) =>
    world.groups.filter(
      group =>
        group.cid === cid &&
        group.endTime > Date.now() &&
        getMembers(world, group).length &&
        countMissingMembers(world, group),
    )
  // The end time does not matter here: a group that was filled still counts after it has ended.
  const getCompleteGroups = (cid: number) =>
    world.groups.filter(group => group.cid === cid && !countMissingMembers(world, group))

  // In the header, totalPeople starts at 1268 and grows by one with each shop order that has a
  // pinkId.
  return {
    'GET combination/header': allowGuests(({ language }) => ({
      avatarList: SAMPLE_BUYERS.flatMap(({ avatar }) => avatar || []),
      bannerList: BANNERS.map(([icon, title, line]) => ({ value: getBannerUrl(language, icon, title, line) })),
      totalPeople: 1268 + world.shopOrders.filter(({ pinkId }) => pinkId).length,
    })),
    'GET combination/list': allowGuests(call => {
      // Filtering comes before paginating, so pages are filled with group products only. The other
      // fields of the page are passed on unchanged.
      const { list, ...page } = paginate(world.goods.filter(hasGroupPurchase), call)
      return {
        ...page,
        list: list.map(({ id, name, picture, price }) => ({
          id,
          title: translate(name, call.language),
          image: picture,
          price: String(getGroupPrice(price)),
          otPrice: String(price),
          currency: SHOP_CURRENCY,
          people: getGroupSize(id),
        })),
      }
    }),

    'GET combination/detail/:id': ({ params, uid, language }) => {
      const product = findGroupProduct(params.id)
      // The third argument tells whether this user has marked the product; the key joins user,
      // kind and product id, as in "7:PRODUCT:12".
      const { productInfo, userCollect } = toProductDetail(
        product,
        language,
        world.marked.has(`${uid}:PRODUCT:${product.id}`),
      )
      const completeGroups = getCompleteGroups(product.id)
      // This size also scales pinkOkSum. The 3 added there stands for the three sample buyers in
      // pinkOkList: two complete groups of 3 people give (2 + 3) * 3 = 15.
      const people = getGroupSize(product.id)
      return {
        storeCombination: {
          ...productInfo,
          productId: product.id,
          price: String(getGroupPrice(product.price)),
          otPrice: String(product.price),
          people,
          onceNum: MAX_QUANTITY_PER_ORDER,
          quota: Math.min(MAX_GROUP_STOCK, getTotalStock(product)),
          quotaShow: MAX_GROUP_STOCK,
        },
        userCollect,
        ...toProductOptions(product, language, ({ price, stock }) => ({
          price: String(getGroupPrice(price)),
          quota: Math.min(MAX_GROUP_STOCK, stock),
          quotaShow: MAX_GROUP_STOCK,
        })),
        pinkList: getOpenGroups(product.id).map(group => {
          // The first member represents the group. It exists because getOpenGroups leaves out
          // groups without members.
          const { nickname, avatar } = getMembers(world, group)[0]!
          return { id: group.id, nickname, avatar, count: countMissingMembers(world, group), stopTime: group.endTime }
        }),
        pinkOkList: [...completeGroups.map(group => getMembers(world, group)[0]!), ...SAMPLE_BUYERS.slice(0, 3)].map(
          ({ nickname }) => ({ nickname }),
        ),
        pinkOkSum: String((completeGroups.length + 3) * people),
      }
    },

    'GET combination/pink/:id': allowGuests(({ params, uid, language }) => {
      // The id in the path is text, so it is converted before comparing. Text that is no number
      // becomes NaN, which equals no id, and is refused.
      const group =
        world.groups.find(({ id }) => id === Number(params.id)) ?? refuse('This group is not there any more')
      const { name, picture, price } = findGroupProduct(group.cid)
      const members = getMembers(world, group)
      const storeCombination = {
        storeName: translate(name, language),
        image: picture,
        price: String(getGroupPrice(price)),
        otPrice: String(price),
        currency: SHOP_CURRENCY,
      }
      // some groups are returned with as few fields as possible
      if (group.isMinimal) return { storeCombination: { image: picture } }
      // The check for undefined keeps a guest from matching a member that has no uid.
      return {
        storeCombination,
        cid: group.cid,
        count: countMissingMembers(world, group),
        stopTime: group.endTime,
        userList: members.map(({ nickname, avatar }) => ({ nickname, avatar })),
        isJoined: uid !== undefined && members.some(member => member.uid === uid),
      }
    }),
  }
}

export default combination
