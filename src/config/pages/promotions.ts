import type { PageRecord } from './record'

export default {
  '/pages/users/user_bill/index': { signIn: true, bar: 'green', query: ['type', 'currency'] },
  '/pages/users/user_money/index': { signIn: true, bar: 'green', title: 'index.userWallet', once: true },
  '/pages/users/user_sgin_list/index': { signIn: true, bar: 'green', title: 'index.userSignDetail' },
  // ownOrder: "paid" or "unpaid" where the user has an order in the group, which the server may not say
  '/pages/activity/goods_combination_status/index': { bar: 'green', title: 'index.group', query: ['id', 'combinationId', 'spread', 'ownOrder'], once: 'id' },
  '/pages/activity/goods_combination_details/index': { signIn: true, query: ['id', 'scene', 'spread'], once: 'id' },
  '/pages/users/user_spread_user/index': { signIn: true, bar: 'green', title: 'index.myPromotion', once: true },
  '/pages/users/user_spread_money/index': { signIn: true, bar: 'green', title: 'index.commissionRecord', query: ['type', 'extractCount', 'commissionCount', 'currency'] },
  '/pages/users/user_spread_code/index': { signIn: true, bar: 'green', title: 'usersSpreadUser.promotionCard' },
  '/pages/users/user_cash/index': { signIn: true, bar: 'green', title: 'index.withdraw' },
  '/pages/users/promoter-list/index': { signIn: true, bar: 'green', title: 'index.promoterList' },
  '/pages/users/promoter-order/index': { signIn: true, bar: 'green', title: 'index.promoterOrder' },
  '/pages/users/promoter_rank/index': { signIn: true, bar: 'green', title: 'index.promoterRank' },
  '/pages/users/commission_rank/index': { signIn: true, bar: 'green', title: 'index.commissionRank' },
  '/pages/users/user_sgin/index': { signIn: true, bar: 'white', title: 'index.userSign' },
  '/pages/users/user_integral/index': { signIn: true, bar: 'white' },
  '/pages/index/components/a_seckill': { signIn: true },
  '/pages/index/components/b_combination': {},
  '/pages/activity/goods_bargain/index': { signIn: true, text: 'black', once: true },
  '/pages/activity/goods_bargain_details/index': { signIn: true, text: 'black', query: ['id', 'startBargainUid', 'storeBargainId'] },
  '/pages/activity/goods_combination/index': { once: true },
  '/pages/activity/goods_seckill/index': { signIn: true, once: true },
  '/pages/activity/goods_seckill_details/index': { signIn: true, query: ['id', 'scene', 'spread'], once: 'id' },
  '/pages/activity/poster-poster/index': { query: ['type', 'id'] },
  '/pages/activity/bargain/index': { signIn: true, once: true },
} as const satisfies Record<string, PageRecord>
