import type { PagePath, PageValues } from '../src/config/pages'

/**
 * The query values with which `screens.journey.ts` opens each screen. Screens with several views have a list of
 * queries.
 */
export const screenQueries: { [P in PagePath]?: PageValues<P> | PageValues<P>[] } = {
  '/pages/restaurants/comment_add/index': { rid: 201 },
  '/pages/restaurants/comment_list/index': { rid: 201 },
  '/pages/restaurants/restaurant_detail/index': { rid: 201 },
  '/pages/restaurants/restaurant_list/index': { cateId: 1 },
  '/pages/webview/index': { url: 'https://tesmira.example' },
  '/pages/users/web_page/index': { webUel: 'https://tesmira.example' },
  '/pages/common/agreement': { type: 'termsOfUse' },
  '/pages/common/verify/index': { scene: 'VERIFY_OLD', businessType: 'MODIFY_EMAIL', account: '60123456789' },
  '/pages/common/bind/index': { type: 'EMAIL', scene: 'BIND_NEW', businessType: 'BIND_EMAIL' },
  '/pages/travels/travel_product_detail/index': { id: 1 },
  '/pages/travels/travel_product_album/index': { productCode: 1 },
  '/pages/tradeLeads/buyer/purchaseDetail/index': { id: 5001 },
  '/pages/tradeLeads/buyer/companyHome/index': { id: 301 },
  '/pages/tradeLeads/supplier/productDetail/index': { id: 8001 },
  '/pages/tradeLeads/supplier/companyHome/index': { id: 304 },
  '/pages/message/chat': { userId: 101, sessionId: 7001, name: 'Yusuf' },
  '/pages/travel/post-detail/index': { id: 1 },
  '/pages/travel/chat/index': { groupId: 'chat_1' },
  '/pages/travel/itinerary-detail/index': { id: 4001 },
  '/pages/trades/scanner/scan_detail/index': { productId: 'gummies' },
  '/pages/trades/scanner/ingredient_detail/index': { ingredientCode: 'pork-gelatin.ja', lang: 'en' },
  '/pages/users/order_confirm/index': [{ order_type: 'existing_order', orderId: 70010 }, { preOrderNo: 'sample' }],
  '/pages/users/user_address/index': [{}, { id: 1 }],
  '/pages/users/user_address_list/index': [{}, { preOrderNo: 'sample' }],
  '/pages/users/ai_order_detail/index': { orderId: 70008 },
  '/pages/goods_details/index': { id: 1 },
  '/pages/users/goods_comment_list/index': { productId: 1 },
  '/pages/users/goods_return/index': { orderId: 'TS2026121908' },
  '/pages/news_details/index': { id: 1 },
  '/pages/activity/poster-poster/index': [
    { type: 1, id: 9 },
    { type: 2, id: 12 },
  ],
  '/pages/activity/goods_bargain_details/index': [{ id: 9 }, { id: 39 }, { id: 49 }],
  '/pages/order_details/index': [
    { order_id: 'TS2026121908' },
    { order_id: 'TS2026121004' },
    { order_id: 'TS2026121012' },
  ],
  '/pages/users/goods_logistics/index': { orderId: 'TS2026121005' },
  '/pages/users/goods_comment_con/index': { unique: 8001, orderId: 'TS2026121007', id: 1007 },
  '/pages/users/user_bill/index': [{ type: 'all' }, {}],
  '/pages/users/user_spread_money/index': [
    { type: 1, extractCount: '300.00', currency: 'USD' },
    { type: 2, commissionCount: '90.12' },
  ],
  '/pages/activity/goods_seckill_details/index': { id: 1 },
  '/pages/activity/goods_combination_details/index': { id: 1 },
  '/pages/activity/goods_combination_status/index': [{ id: 11 }, { id: 12 }, { id: 12, combinationId: 1 }],
  '/pages/order_pay_status/index': { order_id: 70008 },
}

/**
 * Responses whose texts are not visible when a screen opens, because it only calculates with them or shows them after a
 * tap.
 */
export const hiddenResponses: { [P in PagePath]?: string[] } = {
  '/pages/activity/goods_combination_status/index': ['GET combination/detail/:id'],
  '/pages/goods_details/index': ['GET coupons'],
  '/pages/index/components/a_seckill': ['GET seckill/header'],
  '/pages/order_pay_status/index': ['GET order/detail/:id'],
  '/pages/restaurants/comment_add/index': ['GET restaurant/info'],
  '/pages/restaurants/restaurant_add/index': ['GET restaurant/category'],
  '/pages/restaurants/restaurant_list/index': ['GET restaurant/category'],
  '/pages/travels/travel_product_album/index': ['GET travel/product/detail'],
  '/pages/users/order_confirm/index': ['GET address/list'],
  '/pages/users/user_address/index': ['GET address/detail/:id'],
}
