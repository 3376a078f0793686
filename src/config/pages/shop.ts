import type { PageConfig } from './pageConfig'

export default {
  '/pages/order_addcart/order_addcart': { signIn: true, titleBar: 'green', title: 'index.shopCart' },
  '/pages/goods_cate/goods_cate': { titleBar: 'green', title: 'index.goodsCategory' },
  '/pages/news_list/index': { titleBar: 'green' },
  '/pages/goods_list/index': { titleBar: 'green', title: 'index.goodsList', linkQuery: ['cid', 'searchValue'], query: ['title', 'sortBy', 'order', 'news'] },
  '/pages/news_details/index': { titleBar: 'green', linkQuery: ['id'] },
  '/pages/goods_search/index': { titleBar: 'green', linkQuery: ['searchValue'] },
  '/pages/order_details/index': { signIn: true, titleBar: 'green', title: 'index.orderDetails', linkQuery: ['order_id', 'type'], query: ['currency'], singleInstance: 'order_id' },
  '/pages/users/user_get_coupon/index': { signIn: true, titleBar: 'green' },
  '/pages/users/user_address/index': { signIn: true, titleBar: 'green', title: 'index.addAddress', linkQuery: ['id'], query: ['preOrderNo'] },
  '/pages/users/user_address_list/index': { signIn: true, titleBar: 'green', title: 'index.addressManagement', query: ['preOrderNo'] },
  '/pages/users/goods_details_store/index': { titleBar: 'green', title: 'index.storeList' },
  '/pages/users/goods_comment_con/index': { signIn: true, titleBar: 'green', title: 'index.productReview', linkQuery: ['unique', 'orderId', 'id'], query: ['currency'] },
  '/pages/users/goods_comment_list/index': { titleBar: 'green', title: 'index.productRating', linkQuery: ['productId'] },
  '/pages/users/goods_return/index': { signIn: true, titleBar: 'green', title: 'index.applyReturn', linkQuery: ['orderId'], query: ['currency'] },
  '/pages/users/user_return_list/index': { signIn: true, titleBar: 'green', title: 'index.returnList', singleInstance: true },
  '/pages/users/goods_logistics/index': { signIn: true, titleBar: 'green', title: 'index.logisticsInfo', linkQuery: ['orderId'], query: ['currency'] },
  '/pages/users/order_list/index': { signIn: true, titleBar: 'green', title: 'index.myOrders', linkQuery: ['status'], singleInstance: true },
  '/pages/users/user_coupon/index': { signIn: true, titleBar: 'white', title: 'index.userCoupon' },
  '/pages/users/user_vip/index': { signIn: true, titleBar: 'white', title: 'index.vipCenter' },
  '/pages/goods_details/index': { linkQuery: ['id', 'type', 'scene', 'spread'] },
  // adds money or commission to the user's balance
  '/pages/users/user_payment/index': { signIn: true },
  '/pages/columnGoods/HotNewGoods/index': { title: 'goodsList.newGoods' },
} as const satisfies Record<string, PageConfig>
