import type { PageRecord } from './record'

export default {
  '/pages/index/index': { tab: true },
  '/pages/restaurants/comment_add/index': { bar: 'green', title: 'index.restaurantCommentAdd' },
  '/pages/restaurants/comment_list/index': { bar: 'green', title: 'index.restaurantCommentList' },
  '/pages/restaurants/restaurant_category/index': { bar: 'green', title: 'index.restaurantCategory' },
  '/pages/restaurants/restaurant_point_rule/index': { bar: 'green', title: 'index.restaurantUserAdd' },
  '/pages/city_list/index': { bar: 'green', text: 'black', title: 'index.address' },
  '/pages/restaurants/restaurant_add/index': { bar: 'white', title: 'index.restaurantUserAdd' },
  '/pages/users/user_goods_collection/index': { bar: 'white', title: 'index.userCollection' },
  '/pages/restaurants/restaurant_audit_list/index': { bar: 'white', title: 'index.restaurantList' },
  '/pages/restaurants/restaurant_detail/index': { bar: 'white', title: 'index.restaurantDetails' },
  '/pages/restaurants/restaurant_list/index': {},
} as const satisfies Record<string, PageRecord>
