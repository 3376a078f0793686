// Takes screenshots: npx tsx scripts/look.ts ADDRESS… [--lang ar] [--signed-in] [--no-position] [--tap SELECTOR]
// [--photo JPEG] [--scroll PIXELS] [--wait MS] [--width PIXELS] [--full] [--out FOLDER] Uses the built app (npx vite
// build) at 375 × 812, with a separate sandbox for each screen.
import { copyFileSync, mkdirSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { Sandbox } from '../sandbox/sandbox.ts'
import { App, prepareContext } from '../journeys/app.ts'
import type { Language } from '../src/locale/translator.ts'
import { findChromium } from './setup.mjs'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    lang: { type: 'string', default: 'en' },
    'signed-in': { type: 'boolean' },
    'no-position': { type: 'boolean' },
    tap: { type: 'string', multiple: true, default: [] },
    photo: { type: 'string' },
    scroll: { type: 'string' },
    wait: { type: 'string', default: '700' },
    out: { type: 'string', default: '.cache/look' },
    full: { type: 'boolean' },
    width: { type: 'string', default: '375' },
  },
})
mkdirSync(values.out, { recursive: true })
/**
 * One sandbox serves all addresses of a run, while each address gets its own browser context.
 */
const sandbox = await new Sandbox().start()
// media permissions are granted, and a test pattern replaces the camera
const camera = ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream']
// Chromium chooses the reader for a fake camera file by its extension, so the JPEG is copied under
// an `.mjpeg` name and appears as a still film.
if (values.photo) {
  const film = `${values.out}/camera.mjpeg`
  copyFileSync(values.photo, film)
  camera.push(`--use-file-for-fake-video-capture=${film}`)
}
const browser = await chromium.launch({ executablePath: findChromium(), args: camera })
for (const address of positionals.length ? positionals : ['']) {
  // `--full` uses a taller window, because the app scrolls inside its own `.scroller` elements and
  // not as a page. At scale 2, the default 375 × 812 gives an image of 750 × 1624 pixels.
  const context = await browser.newContext({
    viewport: { width: Number(values.width), height: values.full ? 2400 : 812 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'en-US',
    permissions: values['no-position'] ? [] : ['geolocation'],
    geolocation: { latitude: 3.139, longitude: 101.687 },
  })
  await prepareContext(context)
  const page = await context.newPage()
  const app = new App(page, sandbox)
  // Language and sign-in are stored before the app opens, so its first screen already uses them.
  await app.store({
    locale: values.lang as Language,
    ...(values['signed-in'] ? { LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 } : {}),
  })
  // The listeners are added before `open`, otherwise errors during loading would go unreported.
  page.on('pageerror', error => console.log('  page error:', error.message))
  page.on('response', reply => reply.status() >= 400 && console.log(`  ${reply.status()}:`, reply.url()))
  page.on(
    'console',
    message => ['error', 'warning'].includes(message.type()) && console.log(`  ${message.type()}:`, message.text()),
  )
  await app.open(address)
  await page.waitForTimeout(Number(values.wait))
  // The same photo also answers any file dialog that the taps below open.
  if (values.photo) page.on('filechooser', chooser => void chooser.setFiles(values.photo!))
  // Taps run in the order given, each on the first match, with a pause so the next selector can
  // refer to what the last tap opened.
  for (const selector of values.tap) {
    await page.locator(selector).first().click()
    await page.waitForTimeout(Number(values.wait))
  }
  if (values.scroll) {
    await page
      .locator('.scroller:visible')
      .last()
      .evaluate((element, top) => element.scrollTo({ top }), Number(values.scroll))
    await page.waitForTimeout(Number(values.wait))
  }
  // For example, `/pages/goods_list/index` becomes `_pages_goods_list_index`, then
  // `goods_list_index-en.png`. Addresses that differ only in punctuation overwrite each other's
  // file.
  const file = `${values.out}/${(address || 'home').replace(/[^\w]+/g, '_').replace(/^_pages_/, '')}-${values.lang}.png`
  await page.screenshot({ path: file })
  console.log(file)
  await context.close()
}
await browser.close()
await sandbox.stop()
