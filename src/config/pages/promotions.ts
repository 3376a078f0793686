import type { PageConfig } from './pageConfig'

export default {
  '/pages/users/user_bill/index': { signIn: true, titleBar: 'green', linkQuery: ['type'], query: ['currency'] },
  '/pages/users/user_money/index': { signIn: true, titleBar: 'green', title: 'index.userWallet', singleInstance: true },
  '/pages/users/user_sgin_list/index': { signIn: true, titleBar: 'green', title: 'index.userSignDetail' },
  // ownOrder: "paid" or "unpaid" if the user has an order in this group, because the server may not count them as a
  // member yet
  '/pages/activity/goods_combination_status/index': {
    titleBar: 'green',
    title: 'index.group',
    linkQuery: ['id', 'combinationId', 'spread'],
    query: ['ownOrder'],
    singleInstance: 'id',
  },
  '/pages/activity/goods_combination_details/index': {
    signIn: true,
    linkQuery: ['id', 'scene', 'spread'],
    singleInstance: 'id',
  },
  '/pages/users/user_spread_user/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.myPromotion',
    singleInstance: true,
  },
  '/pages/users/user_spread_money/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.commissionRecord',
    linkQuery: ['type'],
    query: ['extractCount', 'commissionCount', 'currency'],
  },
  '/pages/users/user_spread_code/index': { signIn: true, titleBar: 'green', title: 'usersSpreadUser.promotionCard' },
  // payout of commission
  '/pages/users/user_cash/index': { signIn: true, titleBar: 'green', title: 'index.withdraw' },
  '/pages/users/promoter-list/index': { signIn: true, titleBar: 'green', title: 'index.promoterList' },
  '/pages/users/promoter-order/index': { signIn: true, titleBar: 'green', title: 'index.promoterOrder' },
  '/pages/users/promoter_rank/index': { signIn: true, titleBar: 'green', title: 'index.promoterRank' },
  '/pages/users/commission_rank/index': { signIn: true, titleBar: 'green', title: 'index.commissionRank' },
  // daily check-in for points
  '/pages/users/user_sgin/index': { signIn: true, titleBar: 'white', title: 'index.userSign' },
  '/pages/users/user_integral/index': { signIn: true, titleBar: 'white' },
  '/pages/index/components/a_seckill': { signIn: true },
  '/pages/index/components/b_combination': {},
  '/pages/activity/goods_bargain/index': { signIn: true, singleInstance: true },
  '/pages/activity/goods_bargain_details/index': {
    signIn: true,
    linkQuery: ['id', 'startBargainUid', 'storeBargainId'],
  },
  '/pages/activity/goods_combination/index': { singleInstance: true },
  '/pages/activity/goods_seckill/index': { signIn: true, singleInstance: true },
  '/pages/activity/goods_seckill_details/index': {
    signIn: true,
    linkQuery: ['id', 'scene', 'spread'],
    singleInstance: 'id',
  },
  '/pages/activity/poster-poster/index': { linkQuery: ['type', 'id'] },
  '/pages/activity/bargain/index': { signIn: true, singleInstance: true },
} as const satisfies Record<string, PageConfig>
