import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import sharp from 'sharp'
import { drawPackage } from './packages'

/** The sample data's pictures: a drawn thing on a coloured ground, always the same for one seed. A seed may name the thing ("pizza-12"). */
const iconSet = (name: string) =>
  JSON.parse(readFileSync(createRequire(import.meta.url).resolve(`@iconify-json/${name}/icons.json`), 'utf8')) as { icons: Record<string, { body: string }> }
const drawn = iconSet('fluent-emoji-flat')
const lines = iconSet('lucide')

const THINGS: Record<string, { icons: string[]; hues: number[] }> = {
  food: {
    icons: ['curry-rice', 'pot-of-food', 'shallow-pan-of-food', 'stuffed-flatbread', 'falafel', 'steaming-bowl', 'cooked-rice', 'meat-on-bone', 'poultry-leg', 'dumpling', 'spaghetti', 'fried-shrimp', 'green-salad', 'flatbread', 'pancakes', 'burrito', 'hamburger', 'teapot', 'hot-beverage', 'shaved-ice'],
    hues: [18, 32, 44, 150, 165, 8],
  },
  place: {
    icons: ['mosque', 'kaaba', 'camel', 'cityscape', 'desert', 'palm-tree', 'beach-with-umbrella', 'snow-capped-mountain', 'sunrise-over-mountains', 'bridge-at-night', 'classical-building', 'sailboat', 'ferry', 'tent', 'airplane'],
    hues: [195, 210, 175, 28, 240],
  },
}

function hash(text: string) {
  let value = 2166136261
  for (const letter of text) value = Math.imul(value ^ letter.codePointAt(0)!, 16777619)
  return value >>> 0
}

const initial = (name: string) => [...name.trim()][0]?.toUpperCase().replace(/[<&]/g, '') ?? ''

/** "wallet~146": a line icon on a pale ground of that hue, for menus. */
function drawIcon(seed: string) {
  const [icon = '', hue = 146] = seed.split('~')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 46 46" width="92" height="92" color="hsl(${hue} 66% 38%)">
<rect width="46" height="46" fill="hsl(${hue} 72% 94%)"/><g transform="translate(11 11)">${lines.icons[icon]?.body ?? ''}</g></svg>`
}

/** "thing~Title~Line": a wide picture with words, for carousels. */
function drawBanner(seed: string) {
  const [thing = '', title = '', line = ''] = seed.split('~')
  const hue = THINGS.food!.hues[hash(thing) % 6]!
  const rtl = /[\u0600-\u06ff]/.test(title)
  const [edge, side] = rtl ? [704, 40] : [56, 460]
  const say = (text: string, y: number, size: number, weight: number) =>
    `<text x="${edge}" y="${y}" direction="${rtl ? 'rtl' : 'ltr'}" font-family="system-ui,sans-serif" font-size="${size}" font-weight="${weight}" fill="#fff">${text.replace(/&/g, '&amp;').replace(/</g, '&lt;')}</text>`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 760 320" width="760" height="320" preserveAspectRatio="xMidYMid slice">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="hsl(${hue} 62% 38%)"/><stop offset="1" stop-color="hsl(${hue + 26} 72% 56%)"/></linearGradient></defs>
<rect width="760" height="320" fill="url(#g)"/>
<circle cx="${side + 130}" cy="160" r="190" fill="#fff" opacity=".12"/><circle cx="${side + 130}" cy="160" r="130" fill="#fff" opacity=".14"/>
<g transform="translate(${side + 130} 160) scale(7) translate(-16 -16)">${drawn.icons[thing]?.body ?? ''}</g>
${say(title, 146, 44, 700)}${say(line, 196, 26, 500)}</svg>`
}

/** A face, or what stands for a sender, on a pale ground. */
function drawPortrait(icon: string) {
  const hue = hash(icon) % 360
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200" width="200" height="200">
<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="hsl(${hue} 70% 90%)"/><stop offset="1" stop-color="hsl(${hue} 58% 78%)"/></linearGradient></defs>
<rect width="200" height="200" fill="url(#g)"/><g transform="translate(38 38) scale(3.9)">${drawn.icons[icon]!.body}</g></svg>`
}

function drawPicture(kind: string, seed: string) {
  if (kind === 'person' && drawn.icons[seed]) return drawPortrait(seed)
  if (kind === 'icon') return drawIcon(seed)
  if (kind === 'banner') return drawBanner(seed)
  if (kind === 'packages') return drawPackage(seed)
  const number = hash(seed)
  const { icons, hues } = THINGS[kind] ?? { icons: [], hues: [150, 200, 260, 320, 20] }
  const hue = hues[number % hues.length]!
  const wanted = seed.replace(/-\d+$/, '')
  const icon = icons.length && drawn.icons[wanted] ? wanted : icons[(number >>> 4) % (icons.length || 1)]
  const turn = ((number >>> 8) % 25) - 12
  const size = 250 + ((number >>> 12) % 60)
  const thing = icon
    ? `<ellipse cx="200" cy="${205 + size / 2.6}" rx="${size / 2.4}" ry="16" fill="#000" opacity=".1"/>
       <g transform="translate(200 200) rotate(${turn}) scale(${size / 32}) translate(-16 -16)">${drawn.icons[icon]!.body}</g>`
    : `<text x="200" y="200" dy=".36em" text-anchor="middle" font-family="system-ui,sans-serif" font-size="190" fill="#fff">${initial(seed)}</text>`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400" width="400" height="400" preserveAspectRatio="xMidYMid slice">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="hsl(${hue} 78% ${icon ? 84 : 62}%)"/><stop offset="1" stop-color="hsl(${hue + 24} 70% ${icon ? 66 : 46}%)"/></linearGradient></defs>
<rect width="400" height="400" fill="url(#g)"/>
<circle cx="${(number >>> 3) % 400}" cy="${(number >>> 9) % 160}" r="130" fill="#fff" opacity=".16"/>
<circle cx="${(number >>> 5) % 400}" cy="360" r="90" fill="#fff" opacity=".1"/>
${thing}</svg>`
}

const photos = new Map<string, Promise<Buffer<ArrayBuffer>>>()

/** A picture in the form in which people and restaurants send theirs. */
export function takePhoto(kind: string, seed: string) {
  const name = `${kind}/${seed}`
  let photo = photos.get(name)
  if (!photo) photos.set(name, (photo = sharp(Buffer.from(drawPicture(kind, seed))).jpeg({ quality: 84 }).toBuffer()))
  return photo
}
