// npm run bench [-- --runs 7]: the app beside an almost empty page of the same kind, on a slowed processor.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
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
const sandbox = spawn('node_modules/.bin/tsx', ['sandbox/start.ts'], { env: { ...env, PORT, SANDBOX_TOKEN: TOKEN }, stdio: 'ignore' })
process.on('exit', () => sandbox.kill())

// a signed-in user who was here a moment ago
const timestamp = Date.now()
const user = Object.entries({
  LOGIN_STATUS_TOKEN: TOKEN,
  LOCATION: { latitude: 3.139, longitude: 101.687, timestamp },
  AUTO_CITY: { cityId: 2, userLangCityName: 'Kuala Lumpur', countryCode: 'MY', timestamp },
}).flatMap(([key, value]) => ['--stored', `${key}=${JSON.stringify(value)}`])
const backend = ['--proxy', `/api=http://127.0.0.1:${PORT}`, '--proxy', `/pictures=http://127.0.0.1:${PORT}`]
const runs = process.argv.includes('--runs') ? process.argv[process.argv.indexOf('--runs') + 1] : '7'
const measure = (title, ...options) => {
  console.log(`\n## ${title}\n`)
  run('node', ['bench/measure.mjs', '--runs', runs, ...options], { env })
}

const CARD = '[data-test="restaurant-card"]'
const DETAIL = '[data-page="/pages/restaurants/restaurant_detail/index"] [data-test="restaurant-name"]'
measure(
  'Home, and the first tap on a card',
  ...['--app', `floor=${floor}/dist`, '--url', '/?rows=20', '--shell', '.van-tabbar', '--wait', '.van-card'],
  ...['--tap', '.van-tabbar-item:last-child', '--then', '[data-page="1"]'],
  ...['--app', 'tesmira=dist', '--url', '/', ...backend, ...user, '--shell', '[data-tab]', '--wait', CARD, '--tap', CARD, '--then', DETAIL],
)
