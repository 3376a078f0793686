/*
 * Supplies the home screen with banners and menu entries, and gives the address of the support
 * page. Both tables are constant and are put into the caller's language on each request. Guests
 * may call all of it.
 */
import type { HomeBanner, HomeMenuEntry } from '../../src/api/home'
import { getBannerUrl } from '../banners'
import { translate, parseTranslations } from '../texts'
import { allowGuests, type Feature } from '../world'

/** Each row: icon, title, line and screen. */
const BANNERS = [
  [
    'shallow-pan-of-food',
    'Tables for tonight | موائد الليلة | 今晚去哪吃',
    'Halal kitchens near you | مطابخ حلال قريبة منك | 身边的清真餐厅',
    '/pages/restaurants/restaurant_list/index',
  ],
  [
    'camera-with-flash',
    'Know a good place? | تعرف مكاناً جيداً؟ | 发现好店？',
    'Add it and earn points | أضفه واكسب نقاطاً | 分享并赚取积分',
    '/pages/restaurants/restaurant_add/index',
  ],
  [
    'sunrise-over-mountains',
    'Stories from the road | حكايات من الطريق | 旅途故事',
    'A sunrise in Cappadocia | شروق في كبادوكيا | 卡帕多奇亚的日出',
    '/pages/travel/post-detail/index?id=1',
  ],
  [
    'mosque',
    'Travel with ease | سافر براحة | 安心出行',
    'Trips with halal meals | رحلات بوجبات حلال | 含清真餐的行程',
    '/pages/travel/index',
  ],
] as const

/**
 * Each row holds an icon, a name and a screen. The icon becomes the file name of a picture under
 * /pictures/place/, so it must match one there. The order of the rows is the order in the menu.
 */
const MENUS = [
  ['curry-rice', 'Restaurants | مطاعم | 餐厅', '/pages/restaurants/restaurant_list/index'],
  ['bento-box', 'Categories | الفئات | 分类', '/pages/restaurants/restaurant_category/index'],
  ['magnifying-glass-tilted-left', 'AI Scan | الفحص الذكي | 智能扫描', '/pages/foods/scanner/index'],
  ['compass', 'Plan a trip | خطط رحلة | 行程规划', '/pages/travel/chat/index'],
  ['shopping-bags', 'Shop | المتجر | 商城', '/pages/goods_cate/goods_cate'],
  ['ticket', 'Coupons | كوبونات | 优惠券', '/pages/users/user_get_coupon/index'],
  ['round-pushpin', 'Add a place | أضف مكاناً | 添加餐厅', '/pages/restaurants/restaurant_add/index'],
  ['wrapped-gift', 'Invite | دعوة | 邀请', '/pages/users/user_invite/index'],
] as const

/**
 * Banner texts go to getBannerUrl with all their languages, while menu names are parsed and
 * translated here. The support address is built from the Host header, so it leads back to the host
 * under which the client reached the sandbox.
 */
const home: Feature = () => ({
  'GET index': allowGuests(({ language }) => ({
    banner: BANNERS.map(([icon, title, line, url]): HomeBanner => ({
      pic: getBannerUrl(language, icon, title, line),
      url,
    })),
    menus: MENUS.map(([icon, name, url]): HomeMenuEntry => ({
      pic: `/pictures/place/${icon}.jpg`,
      name: translate(parseTranslations(name), language),
      url,
    })),
  })),
  'GET public/kefu/config': allowGuests(({ headers, language }) => ({
    yzfUrl: `http://${headers.get('host')}/support?lang=${language}`,
  })),
})

export default home
