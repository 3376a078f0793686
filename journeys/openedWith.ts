import type { PagePath, PageValues } from '../src/config/pages'

/** What a screen needs to be opened with, for the journey that walks every screen. */
export const openedWith: { [P in PagePath]?: PageValues<P> } = {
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
  '/pages/users/order_confirm/index': { order_type: 'existing_order', orderId: 70010 },
  '/pages/users/ai_order_detail/index': { orderId: 70008 },
  '/pages/order_pay_status/index': { order_id: 70008 },
}
