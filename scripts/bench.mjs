// npm run bench [-- --runs 7 --only Home]: measures the app on a slowed processor, compared with an almost empty Vue
// page.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { createServer } from 'node:http'
import { parseArgs } from 'node:util'
import { findChromium, installPackages, run } from './setup.mjs'

// This has to come first, because the builds and the sandbox below run tools from `node_modules`.
installPackages()
const chromium = findChromium()
/**
 * `CHROMIUM` is added only if a browser was found. The sandbox and each measurement get this
 * environment, and `installedChromium` returns that variable before it searches anywhere.
 */
const env = { ...process.env, ...(chromium && { CHROMIUM: chromium }), PATH: `node_modules/.bin:${process.env.PATH}` }
const emptyPage = 'bench/floor/vant'
// The data is made once and kept while its folder exists, so delete the folder after changing
// `make-data.mjs`. The script runs in another folder, where the relative `node_modules/.bin` would
// not point here, so it gets the plain `PATH`.
if (!existsSync(`${emptyPage}/public/data`))
  run('node', ['make-data.mjs'], { cwd: 'bench/floor', env: { ...env, PATH: process.env.PATH } })
run('vite', ['build', emptyPage, '--logLevel', 'warn'])
run('vite', ['build', '--logLevel', 'warn'])

const PORT = '5199'
const TOKEN = 'bench'
/**
 * The app sends requests as a signed-in user because this token is also stored in the browser as
 * `LOGIN_STATUS_TOKEN`.
 */
const sandbox = spawn(process.execPath, ['--import', 'tsx', 'sandbox/start.ts'], {
  env: { ...env, PORT, SANDBOX_TOKEN: TOKEN },
  stdio: 'ignore',
})

/** Returns the given number of rows for every list request. */
const serveRows = (count, row) =>
  new Promise(resolve => {
    // The rows are turned into text once, before the server starts, so a request does not pay for
    // it. Ids begin at 1: a count of 20 gives 1 to 20.
    const rows = JSON.stringify({ code: 200, data: Array.from({ length: count }, (_, id) => row(id + 1)) })
    // Only a request with `page=1&` gets rows. `page=2&` and `page=10&` get an empty list, so the
    // list ends after its first page.
    const server = createServer((request, reply) =>
      reply
        .setHeader('content-type', 'application/json')
        .end(request.url.includes('page=1&') ? rows : '{"code":200,"data":[]}'),
    )
    // Port 0 asks the system for a free port, which is known only once the server listens. `unref`
    // lets this command end while the server is still open.
    server.listen(0, '127.0.0.1', () => resolve(`http://127.0.0.1:${server.address().port}`)).unref()
  })
/**
 * Pictures repeat after 200 restaurants, so 201 shows `1.jpg` again. Prices run from 5 (id 40) to
 * 44 (id 39).
 */
const restaurant = id => ({
  rid: id,
  name: `Restaurant number ${id}`,
  localName: '',
  image: `/pictures/food/${id % 200}.jpg`,
  address: `${id} Jalan Alor`,
  averagePrice: 5 + (id % 40),
  priceSymbol: 'RM',
  rating: '4.5',
  tags: ['Open'],
})
/**
 * This reads `timestamp`, which is declared further down, so it may be called only after that line
 * has run. Countries rotate by id: 1 is MY, 2 is TR and 3 is AE.
 */
const request = id => ({
  ...{
    id,
    productName: `Dates of the kind ${id}`,
    quantity: id,
    unit: 'carton',
    description: 'Large and soft, in boxes of 5 kg, on our shelves before the first fast.',
    customization: 'OEM',
    certification: ['Halal', 'ISO 22000'],
  },
  ...{
    companyName: `Company number ${id}`,
    contactName: 'Omar Haddad',
    contactTitle: 'Buyer',
    destinationCountry: ['AE', 'MY', 'TR'][id % 3],
    certLevel: 'COMPANY_VERIFIED',
    publishTime: timestamp,
  },
})

// a signed-in user who used the app a moment ago
const timestamp = Date.now()
/**
 * Each entry becomes two arguments, for example `--stored` and `LOGIN_STATUS_TOKEN="bench"`.
 * Values are written as JSON, hence the quotes.
 */
const user = Object.entries({
  LOGIN_STATUS_TOKEN: TOKEN,
  LOCATION: { latitude: 3.139, longitude: 101.687, timestamp },
  AUTO_CITY: { cityId: 2, userLangCityName: 'Kuala Lumpur', countryCode: 'MY', timestamp },
}).flatMap(([key, value]) => ['--stored', `${key}=${JSON.stringify(value)}`])
/**
 * Builds the arguments of one app, beginning with `--app`, so several results can be joined in one
 * measurement. Extra options go before the general proxies, which puts a caller's narrower
 * `/api/front/…` proxy ahead of `/api`.
 */
const createAppOptions = (name, address = '/', ...options) => [
  '--app',
  `${name}=dist`,
  '--url',
  address,
  ...options,
  '--proxy',
  `/api=http://127.0.0.1:${PORT}`,
  '--proxy',
  `/pictures=http://127.0.0.1:${PORT}`,
  ...user,
]

const { values } = parseArgs({
  options: { runs: { type: 'string', default: '7' }, only: { type: 'string', default: '' } },
})
/** Ratios are relative to the first app. */
async function measure(title, ...options) {
  // The match is by part of the title and case-sensitive: `--only Home` runs both measurements
  // whose titles begin with "Home". The arguments of a skipped one are still evaluated, including
  // any servers they start.
  if (!title.includes(values.only)) return
  console.log(`\n## ${title}\n`)
  // Waiting for the end keeps measurements from running side by side and competing for the
  // processor.
  const [code] = await once(
    spawn(process.execPath, ['bench/measure.mjs', '--runs', values.runs, ...options], { env, stdio: 'inherit' }),
    'close',
  )
  // A failure is remembered instead of ending the command, so the other measurements still run and
  // the sandbox is stopped. A later success does not erase it.
  if (code) process.exitCode = code
}

const CARD = '[data-test="restaurant-card"]'
const NAME = '[data-test="restaurant-name"]'
const DETAIL = '/pages/restaurants/restaurant_detail/index'
await measure(
  'Home, and the first tap on a card',
  ...['--app', `floor=${emptyPage}/dist`, '--url', '/?rows=20', '--shell', '.van-tabbar', '--wait', '.van-card'],
  ...['--tap', '.van-tabbar-item:last-child', '--then', '[data-page="1"]'],
  ...createAppOptions(
    'tesmira',
    '/',
    '--shell',
    '[data-tab]',
    '--wait',
    CARD,
    '--tap',
    CARD,
    '--then',
    `[data-page="${DETAIL}"] ${NAME}`,
  ),
)

const PRODUCTS = '[data-test="product-card"], [data-test="product-line"]'
await measure(
  'A tap that opens a product',
  ...[
    '--app',
    `floor=${emptyPage}/dist`,
    '--url',
    '/?rows=20',
    '--wait',
    '.van-card',
    '--tap',
    '.van-tabbar-item:last-child',
    '--then',
    '[data-page="1"]',
  ],
  ...createAppOptions(
    'tesmira',
    '/#/pages/goods_list/index',
    '--wait',
    PRODUCTS,
    '--tap',
    PRODUCTS,
    '--then',
    '[data-test="price"]',
  ),
)

// each restaurant links to the next one
const TOP = '.stacked-page:not(.covered)'
/**
 * `TOP` limits taps to the uncovered screen, as the screens beneath have cards too. `{n}` is not
 * valid CSS until a number replaces it: with 2, the selector finds the name on the screen right
 * after the second one.
 */
const linkOptions = [
  '--wait',
  NAME,
  '--tap',
  `${TOP} ${CARD}`,
  '--then',
  `:nth-child({n} of .stacked-page) + .stacked-page ${NAME}`,
  '--taps',
  '9',
  '--back',
  `${TOP} [data-test="back"]`,
]
await measure(
  'A tap with one screen beneath, and with ten',
  ...createAppOptions('one', `/#${DETAIL}?rid=201`, ...linkOptions),
  ...createAppOptions('ten', `/#${DETAIL}?rid=201`, ...linkOptions, '--deep', '9'),
)

/**
 * Only the restaurant list comes from the generated rows; other `/api` requests go to the sandbox.
 * The result must be awaited before it is spread, because the server's port is not known earlier.
 */
const createListOptions = async (name, rows, ...options) =>
  createAppOptions(
    name,
    '/#/pages/restaurants/restaurant_list/index',
    '--proxy',
    `/api/front/restaurant/list=${await serveRows(rows, restaurant)}`,
    '--wait',
    CARD,
    ...options,
  )
await measure(
  'A list of 1,000 restaurants',
  ...(await createListOptions('twenty', 20)),
  ...(await createListOptions('thousand', 1000, '--scroll', '.scroller')),
)

const createRequestOptions = async (name, rows, ...options) =>
  createAppOptions(
    name,
    '/#/pages/trades/index',
    '--proxy',
    `/api/front/trade-leads/list=${await serveRows(rows, request)}`,
    '--wait',
    '[role="tab"]',
    '--tap',
    '[role="tab"]:nth-child(3)',
    '--then',
    '[data-test="lead"]',
    ...options,
  )
await measure(
  'A tap that opens restaurants, and one that opens 20 or 1,000 purchase requests',
  ...createAppOptions(
    'restaurants',
    '/#/pages/restaurants/restaurant_category/index',
    '--wait',
    '[data-test="kind"]',
    '--tap',
    '[data-test="kind"]',
    '--then',
    `[data-page="/pages/restaurants/restaurant_list/index"] ${CARD}`,
  ),
  ...(await createRequestOptions('twenty', 20)),
  ...(await createRequestOptions('thousand', 1000, '--scroll', '.tab-panel:not([style]) .scroller')),
)

/** Runs in the browser: stores conversations with the given number of messages, in the format of `services/chat`. */
async function storeMessages(conversations, messages) {
  // This helper must stay inside `storeMessages`, whose source text is sent to the browser, where
  // nothing else in this module exists.
  const fillStore = (name, indexes, rows) =>
    new Promise((resolve, reject) => {
      const open = indexedDB.open(`tesmira-${name}`, 1)
      // Runs only when the database is new, so later calls for the same name keep the store and
      // its indexes.
      open.onupgradeneeded = () => {
        const store = open.result.createObjectStore('storage')
        for (const [index, fields] of Object.entries(indexes)) store.createIndex(index, fields)
      }
      open.onsuccess = () => {
        const all = open.result.transaction('storage', 'readwrite')
        for (const [key, value] of rows) all.objectStore('storage').put(value, key)
        // Waits for the whole transaction, not for the last `put`, so the rows are committed
        // before the promise resolves.
        all.oncomplete = () => resolve(open.result.close())
        all.onabort = () => reject(all.error)
      }
    })
  const now = Date.now()
  const people = Array.from({ length: conversations }, (_, index) => index + 1)
  // Person 1 wrote a minute ago and person 200 wrote 200 minutes ago, which gives the
  // conversations a definite order.
  const time = person => now - person * 60_000
  await fillStore(
    'conversations',
    {},
    people.map(id => [
      ['1', `${id}`],
      {
        id: `${id}`,
        key: `${id}`,
        userId: id,
        nickname: `Trader number ${id}`,
        source: 'TRADE',
        lastMessage: 'See you on Monday',
        lastMessageTime: time(id),
        unreadCount: 0,
        createdAt: now,
        updatedAt: now,
      },
    ]),
  )
  for (const person of people) {
    // Messages run from old to new, a minute apart. With 20 of them, the first is 20 minutes older
    // than the conversation's last message time and the last is one minute older.
    const rows = Array.from({ length: messages }, (_, index) => {
      // Ids stay unique up to 10,000 messages per person: person 3, index 5 gives 30005.
      const id = person * 10_000 + index
      return [
        ['1', `${person}`, `${id}`],
        {
          uid: '1',
          with: `${person}`,
          id,
          self: index % 3 === 0,
          content: `Message ${id}: the container is on its way`,
          translated: 'الحاوية في الطريق',
          time: time(person) - (messages - index) * 60_000,
          status: 'READ',
        },
      ]
    })
    // The rows have no `local` field, so IndexedDB leaves them out of the `local` index.
    await fillStore('messages', { order: ['uid', 'with', 'time', 'id'], local: ['uid', 'with', 'local'] }, rows)
  }
}
/**
 * The function's source is placed in an expression that calls it, such as `(async function …)(200,
 * 1000)`. The stored `UID` must equal the `uid` in the messages and their keys.
 */
const createMessageOptions = (conversations, messages) => [
  '--before',
  `(${storeMessages})(${conversations}, ${messages})`,
  '--stored',
  'UID=1',
]

await measure(
  'Home with and without 200 conversations of 1,000 messages',
  ...createAppOptions('none', '/', '--wait', CARD),
  ...createAppOptions('many', '/', '--wait', CARD, ...createMessageOptions(200, 1000)),
)

/**
 * User 1 is the one person that `createMessageOptions(1, …)` creates.
 */
const CHAT = '/#/pages/message/chat?userId=1'
await measure(
  'A chat with 20 kept messages, and with 1,000',
  ...createAppOptions('twenty', CHAT, '--wait', '[data-test="message"]', ...createMessageOptions(1, 20)),
  ...createAppOptions('thousand', CHAT, '--wait', '[data-test="message"]', ...createMessageOptions(1, 1000)),
)
await measure(
  'The list of restaurants, and of conversations',
  ...(await createListOptions('restaurants', 20)),
  ...createAppOptions(
    'conversations',
    '/#/pages/message/list',
    '--wait',
    '[data-test="conversation"]',
    ...createMessageOptions(200, 20),
  ),
)

// A running child process would keep this command from ending.
sandbox.kill()
