// Draws the pictures in public/static that other apps or stored records refer to as PNG files: npx tsx
// scripts/pictures.ts
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname } from 'node:path'
import { chromium } from '@playwright/test'
import type { IconifyJSON } from '@iconify/types'
import { getIconData } from '@iconify/utils'
import { findChromium } from './setup.mjs'

/**
 * Node's own lookup finds the package, wherever it is installed, and the JSON is then read as a
 * plain file.
 */
const load = (set: string) =>
  JSON.parse(
    readFileSync(createRequire(import.meta.url).resolve(`@iconify-json/${set}/icons.json`), 'utf8'),
  ) as IconifyJSON
/**
 * The names on the left must keep the order of the sets on the right, since the cast hides a
 * mix-up from the type checker.
 */
const [flags, lucide, brands] = ['circle-flags', 'lucide', 'simple-icons'].map(load) as [
  IconifyJSON,
  IconifyJSON,
  IconifyJSON,
]

/**
 * Returns the inner markup without an `<svg>` around it, so that it can be placed inside another
 * drawing. An unknown name stops the command while the pictures are being prepared, before any
 * file is written.
 */
function getIconBody(set: IconifyJSON, name: string) {
  const icon = getIconData(set, name)
  if (!icon) throw new Error(`The icon set has no ${name}`)
  return icon.body
}

/**
 * `side` sets the coordinates of the drawing, not its size in pixels, which is added just before
 * the screenshot.
 */
const createSvg = (side: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side} ${side}">${content}</svg>`
/**
 * The flag is drawn in a box of 512 units and saved 96 pixels wide.
 */
const drawFlag = (code: string): [number, string] => [96, createSvg(512, getIconBody(flags, code))]

/**
 * With `fallback: 'none'`, a code without a region name gives undefined, which removes icons that
 * merely have two letters.
 */
const regions = new Intl.DisplayNames(['en'], { type: 'region', fallback: 'none' })
/** The codes of all countries and of the European Union. */
const codes = Object.keys(flags.icons).filter(name => /^[a-z]{2}$/.test(name) && regions.of(name.toUpperCase()))

/** Draws a symbol, 24 units wide and white by default, on a disc. */
const drawDisc = (background: string, symbol: string, scale = 1, colour = '#fff') =>
  createSvg(
    48,
    `<circle cx="24" cy="24" r="24" fill="${background}"/><g color="${colour}" transform="translate(24 24) scale(${scale}) translate(-12 -12)">${symbol}</g>`,
  )
/**
 * The symbol grows around its centre: a scale of 1.2 makes it 28.8 of the disc's 48 units wide.
 * Without a scale, the default of `drawDisc` applies.
 */
const drawBrand = (name: string, background: string, scale?: number) =>
  drawDisc(background, getIconBody(brands, name), scale)
/**
 * The colour reaches the icon through `currentColor`, and is white if left out.
 */
const drawSign = (name: string, background: string, colour?: string) =>
  drawDisc(background, getIconBody(lucide, name), 1, colour)

/**
 * Defines the gradient `s`, which the Instagram disc uses as its background through `url(#s)`, so
 * both must be in the same picture.
 */
const sunset = `<defs><radialGradient id="s" cx=".3" cy="1.05" r="1.1"><stop stop-color="#fd5"/><stop offset=".35" stop-color="#ff543e"/><stop offset=".7" stop-color="#c837ab"/><stop offset="1" stop-color="#4f5bd5"/></radialGradient></defs>`
/**
 * The Snapchat picture draws this shape twice: first with a black stroke, then plain on top. The
 * upper one covers the inner half of the stroke, which leaves an outline outside the shape.
 */
const ghost = getIconBody(brands, 'snapchat')
/**
 * Unlike the icon bodies, this is a complete SVG file. It must contain `<svg ` with a space, or
 * the size below is not added. The relative path works because importing `setup.mjs` changes to
 * the root folder.
 */
const logo = readFileSync('public/static/logo.svg', 'utf8')

/** Files in public/static with their width. */
const pictures: Record<string, [width: number, picture: string]> = {
  'logo.png': [192, logo],
  'share/default.png': [192, logo],
  'share/wechat-share-thumb.png': [192, logo],
  ...Object.fromEntries(codes.map(code => [`flags/${code}.png`, drawFlag(code)])),
  'flags/china.png': drawFlag('cn'),
  'flags/saudi.png': drawFlag('sa'),
  'flags/uae.png': drawFlag('ae'),
  'flags/egypt.png': drawFlag('eg'),
  'flags/morocco.png': drawFlag('ma'),
  'flags/default.png': [96, drawSign('globe', '#eceef1', '#9aa1ab')],
  'share/link.png': [144, drawSign('link', '#e9f9f0', '#1f9d55')],
  'share/more2.png': [144, drawSign('ellipsis', '#eceef1', '#4b5563')],
  'share/more3.png': [144, drawSign('share', '#eceef1', '#4b5563')],
  'share/whatsapp.png': [144, drawBrand('whatsapp', '#25d366', 1.2)],
  'share/facebook.png': [
    144,
    drawDisc(
      '#0866ff',
      '<path fill="currentColor" d="M13.4 24V13.6h3.5l.6-4.1h-4.1V6.9c0-1.2.4-2 2.1-2h2.2V1.2A29 29 0 0 0 14.5 1c-3.2 0-5.3 1.9-5.3 5.5v3H5.7v4.1h3.5V24z"/>',
    ),
  ],
  'share/instagram.png': [144, drawDisc('url(#s)', sunset + getIconBody(brands, 'instagram'))],
  'share/telegram.png': [
    144,
    drawDisc(
      '#2aabee',
      '<path fill="currentColor" d="M2.1 11.3 20.3 4.2c.9-.3 1.6.2 1.3 1.5l-3.1 14.6c-.2 1-.8 1.3-1.7.8l-4.7-3.5-2.3 2.2c-.3.3-.5.5-1 .5l.4-4.9 8.7-7.9c.4-.3-.1-.5-.6-.2L6.5 14 1.9 12.6c-1-.3-1-1 .2-1.3z"/>',
    ),
  ],
  'share/tiktok.png': [144, drawBrand('tiktok', '#000')],
  'share/twitter.png': [144, drawBrand('x', '#000', 0.9)],
  'share/snapchat.png': [
    144,
    drawDisc('#fffc00', `<g stroke="#000" stroke-width="1.6" stroke-linejoin="round">${ghost}</g>${ghost}`, 1.2),
  ],
  'share/threads.png': [144, drawBrand('threads', '#000')],
  'share/wechat.png': [144, drawBrand('wechat', '#07c160', 1.2)],
  'share/wechat-moment.png': [144, drawSign('aperture', '#3b9cf0')],
  'share/qq.png': [144, drawBrand('qq', '#1ebafc', 1.1)],
  'share/weibo.png': [144, drawBrand('sinaweibo', '#e6162d', 1.1)],
}

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
for (const [file, [width, picture]] of Object.entries(pictures)) {
  const path = `public/static/${file}`
  // Only the first `<svg ` is changed. The size goes in front of the other attributes, because an
  // HTML parser keeps the first of two equal ones.
  const drawn = picture.replace('<svg ', `<svg width="${width}" height="${width}" `)
  await page.setViewportSize({ width, height: width })
  // Without these styles, the margin of the body would shift the picture and cut it off at the
  // window's edge.
  await page.setContent(`<body style="margin:0;line-height:0">${drawn}`)
  mkdirSync(dirname(path), { recursive: true })
  // Keeps the corners around a disc transparent instead of white.
  writeFileSync(path, await page.screenshot({ omitBackground: true }))
}
await browser.close()
