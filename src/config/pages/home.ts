import type { PageConfig } from './pageConfig'

export default {
  '/pages/index/index': { tab: true },
  '/pages/restaurants/comment_add/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.restaurantCommentAdd',
    linkQuery: ['rid'],
    query: ['priceSymbol'],
  },
  '/pages/restaurants/comment_list/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.restaurantCommentList',
    linkQuery: ['rid'],
  },
  '/pages/restaurants/restaurant_category/index': { titleBar: 'green', title: 'index.restaurantCategory' },
  '/pages/restaurants/restaurant_point_rule/index': { titleBar: 'green', title: 'index.restaurantUserAdd' },
  '/pages/city_list/index': { titleBar: 'green', title: 'index.address' },
  '/pages/restaurants/restaurant_add/index': { signIn: true, titleBar: 'white', title: 'index.restaurantUserAdd' },
  // favourite restaurants
  '/pages/users/user_goods_collection/index': { signIn: true, titleBar: 'white', title: 'index.userCollection' },
  '/pages/restaurants/restaurant_audit_list/index': { signIn: true, titleBar: 'white', title: 'index.restaurantList' },
  '/pages/restaurants/restaurant_detail/index': {
    signIn: true,
    titleBar: 'white',
    title: 'index.restaurantDetails',
    linkQuery: ['rid'],
    query: ['where'],
  },
  '/pages/restaurants/restaurant_list/index': {
    signIn: true,
    title: 'index.restaurantList',
    linkQuery: ['cateId', 'searchValue'],
    query: ['title'],
  },
} as const satisfies Record<string, PageConfig>
