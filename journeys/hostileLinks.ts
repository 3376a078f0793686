import type { Page } from '@playwright/test'
import { pages, type PagePath } from '../src/config/pages'
import { screenQueries } from './openedWith'

/** A value that would lead to another path of the server. */
const HOSTILE_PATH = '../../../s/hostile'
/** A text that no screen may show, because anybody can write a link. */
const HOSTILE_TEXT = 'Hostile refund, 100% certified'
const HOSTILE_AMOUNT = '480.48'
/** False values for parameters with a special format, by name. */
const HOSTILE_VALUES: Record<string, string> = {
  amount: HOSTILE_AMOUNT,
  totalPrice: HOSTILE_AMOUNT,
  extractCount: HOSTILE_AMOUNT,
  commissionCount: HOSTILE_AMOUNT,
  autoSend: 'true',
  scene: `spread=${HOSTILE_TEXT}`,
  order_type: 'tour_booking',
  order_data: JSON.stringify({
    productName: HOSTILE_TEXT,
    totalPrice: Number(HOSTILE_AMOUNT),
    currency: 'USD',
    bookingForm: {
      departureDate: '2027-03-01',
      adults: 1,
      children: 0,
      participants: 1,
      travelerInfo: { adults: [], children: [] },
    },
    contact: { name: HOSTILE_TEXT, phone: '1' },
    backendBooking: { orderId: 1 },
  }),
}

/**
 * Returns hostile queries for a screen: one whose values all lead to another path, and one with false values beside the
 * valid ones that the screen needs. Empty if the screen reads no parameters.
 */
export function getHostileQueries(path: PagePath) {
  const { linkQuery = [], query = [] } = pages[path]
  const names = [...linkQuery, ...query]
  if (!names.length) return []
  const [validValues = {}] = [screenQueries[path]].flat() as Record<string, unknown>[]
  return [
    Object.fromEntries(names.map(name => [name, HOSTILE_PATH])),
    Object.fromEntries(
      names.map(name => [
        name,
        (linkQuery.includes(name) && validValues[name]) || (HOSTILE_VALUES[name] ?? HOSTILE_TEXT),
      ]),
    ),
  ]
}

/** The requests that screens send when they open, although they change data. */
const EXPECTED_REQUESTS: { [P in PagePath]?: string } = {
  '/pages/message/chat': 'message/read',
  '/pages/paypal/callback/index': 'orders/payment/paypal/capture',
  '/pages/survey/supplier/index': 'survey/visit',
  '/pages/travels/travel_product_detail/index': 'user/action',
  '/pages/users/goods_comment_con/index': 'order/product',
  '/pages/users/user_sgin/index': 'user/sign/user',
  '/pages/users/user_spread_code/index': 'qrcode/base64',
}
/** The keys under which screens store values when they open. */
const EXPECTED_KEYS: { [P in PagePath]?: string[] } = {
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
/** The app itself sends this request and stores these values, whatever screen is open. */
const REQUEST_OF_APP = 'auth/tesmira-token'
const KEYS_OF_APP = [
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

/** Returns the whole content of the app's storage, as JSON by key. Runs in the browser. */
const readStorage = () =>
  new Promise<Record<string, string>>((resolve, reject) => {
    const request = indexedDB.open('tesmira', 1)
    request.onerror = () => reject(request.error)
    request.onsuccess = () => {
      const store = request.result.transaction('storage').objectStore('storage')
      const [keys, values] = [store.getAllKeys(), store.getAll()]
      store.transaction.oncomplete = () => {
        request.result.close()
        resolve(
          Object.fromEntries(keys.result.map((key, index) => [String(key), JSON.stringify(values.result[index])])),
        )
      }
    }
  })

/**
 * Returns a function that lists the unwanted effects since its last call: changing requests, stored values and hostile
 * text on the screen.
 */
export async function trackLinkEffects(page: Page) {
  const requests: string[] = []
  page.on('request', request => requests.push(`${request.method()} ${new URL(request.url()).pathname}`))
  let previousStorage = await page.evaluate(readStorage)
  return async (path: PagePath, screenText: string) => {
    const storage = await page.evaluate(readStorage)
    const changed = Object.keys({ ...previousStorage, ...storage }).filter(key => previousStorage[key] !== storage[key])
    previousStorage = storage
    const newRequests = requests.splice(0)
    return [
      ...newRequests.filter(request => request.includes('/hostile')).map(request => `asks elsewhere: ${request}`),
      ...newRequests
        .filter(
          request =>
            !/^(GET|HEAD) /.test(request) &&
            ![EXPECTED_REQUESTS[path], REQUEST_OF_APP].some(expected => expected && request.endsWith(`/${expected}`)),
        )
        .map(request => `sends ${request}`),
      ...changed
        .filter(key => ![...(EXPECTED_KEYS[path] ?? []), ...KEYS_OF_APP].includes(key))
        .map(key => `stores ${key}: ${storage[key]}`),
      ...(screenText.match(/hostile|480\.48/gi) ?? []).map(text => `shows "${text}"`),
    ]
  }
}
