// npm run bench [-- --runs 7 --only Home]: the app beside an almost empty page of the same kind, on a slowed processor.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { createServer } from 'node:http'
import { parseArgs } from 'node:util'
import { findChromium, installPackages, run } from './setup.mjs'

installPackages()
const chromium = findChromium()
const env = { ...process.env, ...(chromium && { CHROMIUM: chromium }), PATH: `node_modules/.bin:${process.env.PATH}` }
const floor = 'bench/floor/vant'
if (!existsSync(`${floor}/public/data`)) run('node', ['make-data.mjs'], { cwd: 'bench/floor', env: { ...env, PATH: process.env.PATH } })
run('vite', ['build', floor, '--logLevel', 'warn'])
run('vite', ['build', '--logLevel', 'warn'])

const PORT = '5199'
const TOKEN = 'bench'
const sandbox = spawn(process.execPath, ['--import', 'tsx', 'sandbox/start.ts'], { env: { ...env, PORT, SANDBOX_TOKEN: TOKEN }, stdio: 'ignore' })

/** Answers every question for restaurants with so many at once. */
const serveRows = count =>
  new Promise(resolve => {
    const row = id => ({ rid: id, name: `Restaurant number ${id}`, localName: '', image: `/pictures/food/${id % 200}.jpg`, address: `${id} Jalan Alor`, averagePrice: 5 + (id % 40), priceSymbol: 'RM', rating: '4.5', tags: ['Open'] })
    const rows = JSON.stringify({ code: 200, data: Array.from({ length: count }, (_, id) => row(id + 1)) })
    const server = createServer((request, reply) => reply.setHeader('content-type', 'application/json').end(request.url.includes('page=1&') ? rows : '{"code":200,"data":[]}'))
    server.listen(0, '127.0.0.1', () => resolve(`http://127.0.0.1:${server.address().port}`)).unref()
  })

// a signed-in user who was here a moment ago
const timestamp = Date.now()
const user = Object.entries({
  LOGIN_STATUS_TOKEN: TOKEN,
  LOCATION: { latitude: 3.139, longitude: 101.687, timestamp },
  AUTO_CITY: { cityId: 2, userLangCityName: 'Kuala Lumpur', countryCode: 'MY', timestamp },
}).flatMap(([key, value]) => ['--stored', `${key}=${JSON.stringify(value)}`])
const ours = (name, address = '/', ...options) => ['--app', `${name}=dist`, '--url', address, ...options, '--proxy', `/api=http://127.0.0.1:${PORT}`, '--proxy', `/pictures=http://127.0.0.1:${PORT}`, ...user]

const { values } = parseArgs({ options: { runs: { type: 'string', default: '7' }, only: { type: 'string', default: '' } } })
/** Ratios are taken against the first app. */
async function measure(title, ...options) {
  if (!title.includes(values.only)) return
  console.log(`\n## ${title}\n`)
  const [code] = await once(spawn(process.execPath, ['bench/measure.mjs', '--runs', values.runs, ...options], { env, stdio: 'inherit' }), 'close')
  if (code) process.exitCode = code
}

const CARD = '[data-test="restaurant-card"]'
const NAME = '[data-test="restaurant-name"]'
const DETAIL = '/pages/restaurants/restaurant_detail/index'
await measure(
  'Home, and the first tap on a card',
  ...['--app', `floor=${floor}/dist`, '--url', '/?rows=20', '--shell', '.van-tabbar', '--wait', '.van-card'],
  ...['--tap', '.van-tabbar-item:last-child', '--then', '[data-page="1"]'],
  ...ours('tesmira', '/', '--shell', '[data-tab]', '--wait', CARD, '--tap', CARD, '--then', `[data-page="${DETAIL}"] ${NAME}`),
)

// each restaurant leads to the next
const TOP = '.page-above:not(.covered)'
const onwards = ['--wait', NAME, '--tap', `${TOP} ${CARD}`, '--then', `.page-above:nth-of-type({n}) + .page-above ${NAME}`, '--taps', '9', '--back', `${TOP} [data-test="back"]`]
await measure(
  'A tap with one screen beneath, and with ten',
  ...ours('one', `/#${DETAIL}?rid=201`, ...onwards),
  ...ours('ten', `/#${DETAIL}?rid=201`, ...onwards, '--deep', '9'),
)

const list = async (name, rows, ...options) =>
  ours(name, '/#/pages/restaurants/restaurant_list/index', '--proxy', `/api/front/restaurant/list=${await serveRows(rows)}`, '--wait', CARD, ...options)
await measure('A list of 1,000 restaurants', ...(await list('twenty', 20)), ...(await list('thousand', 1000, '--scroll', '.scroller')))

sandbox.kill()
