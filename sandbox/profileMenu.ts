/*
 * Builds the profile menu in the user's language from a table of screens grouped by heading.
 * `getProfileMenu` splits each row of `MENU`, drops those whose screen has no source file or is
 * not meant for this user, and turns the others into entries with title, picture and address.
 * Titles come from `OWN_TITLES` where it has the key, otherwise from the app's own texts. Entries
 * form a flat list in the table's order, each naming its group, so a heading whose rows are all
 * dropped leaves no trace.
 */
import { existsSync } from 'node:fs'
import type { ProfileMenuEntry } from '../src/api/user'
import { getAppText } from './words'

/** Menu titles for which the app has no suitable text: its "My Orders" means the travel orders too. */
const OWN_TITLES: Record<string, Record<string, string>> = {
  shopOrders: {
    en: 'Shop orders',
    ar: 'طلبات المتجر',
    'bn-BD': 'শপের অর্ডার',
    de: 'Shop-Bestellungen',
    'fa-IR': 'سفارش‌های فروشگاه',
    'fr-FR': 'Commandes boutique',
    'hi-IN': 'शॉप के ऑर्डर',
    'id-ID': 'Pesanan toko',
    'ms-MY': 'Pesanan kedai',
    'pt-BR': 'Pedidos da loja',
    ru: 'Заказы магазина',
    'tr-TR': 'Mağaza siparişleri',
    'ur-PK': 'شاپ کے آرڈر',
    'zh-CN': '商城订单',
    'zh-Hant': '商城訂單',
  },
  shopRefunds: {
    en: 'Shop refunds',
    ar: 'استردادات المتجر',
    'bn-BD': 'শপের রিফান্ড',
    de: 'Shop-Erstattungen',
    'fa-IR': 'بازپرداخت‌های فروشگاه',
    'fr-FR': 'Rembourse­ments boutique',
    'hi-IN': 'शॉप के रिफ़ंड',
    'id-ID': 'Refund toko',
    'ms-MY': 'Bayaran balik kedai',
    'pt-BR': 'Reembolsos da loja',
    ru: 'Возвраты магазина',
    'tr-TR': 'Mağaza iadeleri',
    'ur-PK': 'شاپ کے ریفنڈ',
    'zh-CN': '商城退款',
    'zh-Hant': '商城退款',
  },
}

/**
 * Screens that cannot be opened from any other screen, by heading: icon | key of the title | screen. Screens that do
 * not exist yet or only show sample data are omitted.
 */
const MENU: Record<string, { hue: number; rows: string[] }> = {
  '': {
    hue: 146,
    rows: [
      'scan-line | index.halalVerify | /pages/foods/scanner/index',
      'camera | dialog.image.camera | /pages/trades/scanner/camera_scan/index',
      'crown | index.vipCenter | /pages/users/user_vip/index',
      'wallet | index.userWallet | /pages/users/user_money/index',
      'banknote | index.balanceRecharge | /pages/users/user_payment/index',
      'megaphone | index.myPromotion | /pages/users/user_spread_user/index',
      'hand-coins | index.withdraw | /pages/users/user_cash/index',
    ],
  },
  'index.travel': {
    hue: 205,
    rows: [
      'sparkles | assistant.tripPlan | /pages/travel/chat/index',
      'luggage | user.travelProducts | /pages/travels/travel_product_list/index',
      'book-open | travel.tabTourGuide | /pages/travels/blogs/index',
    ],
  },
  'survey.touristInterest.shop': {
    hue: 28,
    rows: [
      'layout-grid | index.goodsCategory | /pages/goods_cate/goods_cate',
      'shopping-cart | index.shopCart | /pages/order_addcart/order_addcart',
      'package | shopOrders | /pages/users/order_list/index',
      'package-x | shopRefunds | /pages/users/user_return_list/index',
      'search | common.search | /pages/goods_search/index',
      'flame | goodsList.newGoods | /pages/columnGoods/HotNewGoods/index',
      'newspaper | commons.hotRecommend | /pages/news_list/index',
      'map-pin-house | index.addressManagement | /pages/users/user_address_list/index',
    ],
  },
  'commons.activity': {
    hue: 345,
    rows: [
      'zap | index.flashSale | /pages/activity/goods_seckill/index',
      'scissors | commons.bargain | /pages/activity/goods_bargain/index',
      'file-clock | index.bargainRecord | /pages/activity/bargain/index',
      'users | index.group | /pages/activity/goods_combination/index',
      'calendar-check | index.userSign | /pages/users/user_sgin/index',
      'ticket-percent | commons.coupons | /pages/users/user_get_coupon/index',
    ],
  },
  'index.square': {
    hue: 262,
    rows: [
      'store | index.square | /pages/square/index',
      'star | index.kolList | /pages/square/kols/kol_list/index',
      'handshake | procurement.title | /pages/trades/buyer_support/index',
      'id-card | personalCert.title | /pages/tradeLeads/personal/cert/index',
      'briefcase-business | userInfo.businessType | /pages/tradeLeads/company/edit/index',
      'package-plus | index.supplierPublish | /pages/square/trade_leads/supplyer_publish/index',
    ],
  },
  'survey.identity.other': {
    hue: 186,
    rows: [
      'circle-question-mark | help.center | /pages/helpCenter/index',
      'utensils | index.restaurantCategory | /pages/restaurants/restaurant_category/index',
      'list-checks | index.restaurantList | /pages/restaurants/restaurant_audit_list/index',
      'messages-square | index.customerList | /pages/customer_list/index',
    ],
  },
  'index.survey': {
    hue: 32,
    rows: [
      'clipboard-list | index.survey | /pages/survey/index',
      'handshake | survey.identity.trader | /pages/survey/trader/index',
      'factory | survey.identity.supplier | /pages/survey/supplier/index',
      'graduation-cap | survey.identity.student | /pages/survey/student/index',
    ],
  },
}

/**
 * Looks for the screen's Vue file: "/pages/survey/index" becomes "../src/pages/survey/index.vue",
 * resolved from this module's folder, so the result does not depend on the working directory. The
 * address must start with a slash, as it is appended directly to "src". A query is cut off first
 * because it is not part of the file name. The disk is read anew on each call, so a screen added
 * while the sandbox runs appears in the next menu.
 */
const hasScreen = (url: string) => existsSync(new URL(`../src${url.split('?')[0]}.vue`, import.meta.url))

/**
 * Customer service comes first and is not checked by `hasScreen`; its picture repeats the hue 146
 * of the group without a heading. The withdrawal screen is left out unless `isPromoter` is true;
 * its address is compared exactly, so it must match the row in `MENU`. For "en", the `shopOrders`
 * row becomes "Shop orders" with "/pictures/icon/package~28.jpg". A language missing in
 * `OWN_TITLES` would send that key to `getAppText`, so new languages belong there too. Spreading
 * the empty heading adds nothing, so those entries have no `group` at all rather than an empty
 * one.
 */
export const getProfileMenu = (language: string, isPromoter = false): ProfileMenuEntry[] => [
  {
    name: getAppText('commons.customService', language),
    pic: '/pictures/icon/headset~146.jpg',
    url: '/pages/service/index',
  },
  ...Object.entries(MENU).flatMap(([heading, { hue, rows }]) =>
    rows
      .map(row => row.split(' | ') as [string, string, string])
      .filter(([, , url]) => hasScreen(url) && (isPromoter || url !== '/pages/users/user_cash/index'))
      .map(([icon, name, url]) => ({
        name: OWN_TITLES[name]?.[language] ?? getAppText(name, language),
        pic: `/pictures/icon/${icon}~${hue}.jpg`,
        url,
        ...(heading && { group: getAppText(heading, language) }),
      })),
  ),
]
