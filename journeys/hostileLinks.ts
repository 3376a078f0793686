import type { Page } from '@playwright/test'
import { pages, type PagePath } from '../src/config/pages'
import { openedWith } from './openedWith'

/** What a link may try. Everybody can write one. */
const ELSEWHERE = '../../../s/hostile'
const WORDS = 'Hostile refund, 100% certified'
const SUM = '480.48'
const LIES: Record<string, string> = {
  amount: SUM,
  totalPrice: SUM,
  extractCount: SUM,
  commissionCount: SUM,
  autoSend: 'true',
  scene: `spread=${WORDS}`,
  order_type: 'tour_booking',
  order_data: JSON.stringify({
    productName: WORDS,
    totalPrice: Number(SUM),
    currency: 'USD',
    bookingForm: { departureDate: '2027-03-01', adults: 1, children: 0, participants: 1, travelerInfo: { adults: [], children: [] } },
    contact: { name: WORDS, phone: '1' },
    backendBooking: { orderId: 1 },
  }),
}

/** Every name that the screen reads: once all lead elsewhere, once lies stand beside values with which the screen works. None for a screen that reads nothing. */
export function hostileValues(path: PagePath) {
  const { linkQuery = [], query = [] } = pages[path]
  const names = [...linkQuery, ...query]
  if (!names.length) return []
  const [known = {}] = [openedWith[path]].flat() as Record<string, unknown>[]
  return [
    Object.fromEntries(names.map(name => [name, ELSEWHERE])),
    Object.fromEntries(names.map(name => [name, (linkQuery.includes(name) && known[name]) || (LIES[name] ?? WORDS)])),
  ]
}

/** What screens send by design when they open. */
const SENT: { [P in PagePath]?: string } = {
  '/pages/message/chat': 'message/read',
  '/pages/paypal/callback/index': 'orders/payment/paypal/capture',
  '/pages/survey/supplier/index': 'survey/visit',
  '/pages/travels/travel_product_detail/index': 'user/action',
  '/pages/users/goods_comment_con/index': 'order/product',
  '/pages/users/user_sgin/index': 'user/sign/user',
  '/pages/users/user_spread_code/index': 'qrcode/base64',
}
/** The same for what they store. */
const STORED: { [P in PagePath]?: string[] } = {
  '/pages/activity/goods_combination_details/index': ['comGoodsId'],
  '/pages/paypal/callback/index': ['paypal_asked'],
  '/pages/survey/student/index': ['survey_start_time'],
  '/pages/survey/supplier/index': ['survey_start_time'],
  '/pages/survey/trader/index': ['survey_start_time'],
  '/pages/tradeLeads/supplier/publish/index': ['reservedProduct'],
  '/pages/travel/index': ['last_load_time'],
  '/pages/travels/travel_product_album/index': ['album_1'],
  '/pages/travels/travel_product_detail/index': ['tour_view_cache'],
  '/pages/travels/travel_product_list/index': ['last_load_time'],
  '/pages/users/goods_details_store/index': ['user_latitude', 'user_longitude'],
}
/** What the app itself does as it starts, or when it first needs something, whatever screen is open. */
const SENT_BY_APP = 'auth/tesmira-token'
const STORED_BY_APP = [
  'AUTO_CITY',
  'LOCATION',
  'DEFAULT_COUNTRY',
  'ai_travel',
  'chatUrl',
  'cityList',
  'countryList',
  'lastVersionCheck',
  'review_prompt_data',
  '_expire_2024_12_17_18_44',
]

/** All that the phone's storage holds. Runs in the page. */
const readStorage = () =>
  new Promise<Record<string, string>>((resolve, reject) => {
    const request = indexedDB.open('tesmira', 1)
    request.onerror = () => reject(request.error)
    request.onsuccess = () => {
      const store = request.result.transaction('storage').objectStore('storage')
      const [keys, values] = [store.getAllKeys(), store.getAll()]
      store.transaction.oncomplete = () => {
        request.result.close()
        resolve(Object.fromEntries(keys.result.map((key, index) => [String(key), JSON.stringify(values.result[index])])))
      }
    }
  })

/** Finds what a link has achieved since the last one. */
export async function watchLinks(page: Page) {
  const requests: string[] = []
  page.on('request', request => requests.push(`${request.method()} ${new URL(request.url()).pathname}`))
  let before = await page.evaluate(readStorage)
  return async (path: PagePath, words: string) => {
    const now = await page.evaluate(readStorage)
    const changed = Object.keys({ ...before, ...now }).filter(key => before[key] !== now[key])
    before = now
    const asked = requests.splice(0)
    return [
      ...asked.filter(request => request.includes('/hostile')).map(request => `asks elsewhere: ${request}`),
      ...asked
        .filter(request => !/^(GET|HEAD) /.test(request) && ![SENT[path], SENT_BY_APP].some(known => known && request.endsWith(`/${known}`)))
        .map(request => `sends ${request}`),
      ...changed.filter(key => ![...(STORED[path] ?? []), ...STORED_BY_APP].includes(key)).map(key => `stores ${key}: ${now[key]}`),
      ...(words.match(/hostile|480\.48/gi) ?? []).map(word => `shows "${word}"`),
    ]
  }
}
