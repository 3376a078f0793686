/*
 * Draws sample pictures as SVG text and converts them to JPEG with sharp. getPicture is the entry
 * point: it looks in the cache first, and otherwise has drawPicture choose by kind between a
 * specialised function, a stored drawing and a generic icon or initial on a gradient. Variety
 * comes from a hash of the seed, whose bits set such things as hue, size and side items, so a seed
 * gives the same picture each time. The icons come from two sets that are read once, when the
 * module loads.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import sharp from 'sharp'
import { readDrawing } from './drawings'
import { drawPackage } from './packages'

/**
 * Resolves the JSON file through createRequire, which finds an installed package as require would
 * from this module.
 */
const loadIconSet = (name: string) =>
  JSON.parse(readFileSync(createRequire(import.meta.url).resolve(`@iconify-json/${name}/icons.json`), 'utf8')) as {
    icons: Record<string, { body: string }>
  }
const emojis = loadIconSet('fluent-emoji-flat')
const lineIcons = loadIconSet('lucide')

/**
 * A hash gives the index into these lists, so adding, removing or moving an entry changes which
 * picture a seed gets. The food hues must not become fewer than six, because drawBanner takes the
 * hash modulo 6.
 */
const ICONS_BY_KIND: Record<string, { icons: string[]; hues: number[] }> = {
  food: {
    icons: [
      'curry-rice',
      'pot-of-food',
      'shallow-pan-of-food',
      'stuffed-flatbread',
      'falafel',
      'steaming-bowl',
      'cooked-rice',
      'meat-on-bone',
      'poultry-leg',
      'dumpling',
      'spaghetti',
      'fried-shrimp',
      'green-salad',
      'flatbread',
      'pancakes',
      'burrito',
      'hamburger',
      'teapot',
      'hot-beverage',
      'shaved-ice',
    ],
    hues: [18, 32, 44, 150, 165, 8],
  },
  place: {
    icons: [
      'mosque',
      'kaaba',
      'camel',
      'cityscape',
      'desert',
      'palm-tree',
      'beach-with-umbrella',
      'snow-capped-mountain',
      'sunrise-over-mountains',
      'bridge-at-night',
      'classical-building',
      'sailboat',
      'ferry',
      'tent',
      'airplane',
    ],
    hues: [195, 210, 175, 28, 240],
  },
}

/**
 * Math.imul keeps the product within 32 bits, and the final shift makes the result unsigned, so
 * that % never gives a negative index.
 */
function hash(text: string) {
  let value = 2166136261
  for (const letter of text) value = Math.imul(value ^ letter.codePointAt(0)!, 16777619)
  return value >>> 0
}

/**
 * Spreading splits by code point, so a character made of two UTF-16 units is not cut in half. The
 * less-than sign and the ampersand are removed because the result is placed in SVG as it is. A
 * blank name gives an empty string.
 */
const getInitial = (name: string) => [...name.trim()][0]?.toUpperCase().replace(/[<&]/g, '') ?? ''

/** Draws menu icons: "wallet~146" is a line icon on a pale background of that hue. */
function drawIcon(seed: string) {
  const [icon = '', hue = 146] = seed.split('~')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 46 46" width="92" height="92" color="hsl(${hue} 66% 38%)">
<rect width="46" height="46" fill="hsl(${hue} 72% 94%)"/><g transform="translate(11 11)">${lineIcons.icons[icon]?.body ?? ''}</g></svg>`
}

/**
 * Draws wide carousel pictures with text: "thing~Title~Line". The text does not overlap the icon, even in wide fonts.
 */
function drawBanner(seed: string) {
  const [thing = '', title = '', line = ''] = seed.split('~')
  const hue = ICONS_BY_KIND.food!.hues[hash(thing) % 6]!
  // Arabic letters in the title alone decide the layout, for the second line of text too.
  const rtl = /[\u0600-\u06ff]/.test(title)
  // The text starts at edge, and side places the icon. Left to right, the text runs from 56 and
  // the icon is centred at 460 + 130 = 590; right to left, the text runs leftwards from 704 and
  // the icon is centred at 170.
  const [edge, side] = rtl ? [704, 40] : [56, 460]
  const drawText = (text: string, y: number, size: number, weight: number) =>
    `<text x="${edge}" y="${y}" direction="${rtl ? 'rtl' : 'ltr'}" font-family="system-ui,sans-serif" font-size="${size}" font-weight="${weight}" fill="#fff">${text.replace(/&/g, '&amp;').replace(/</g, '&lt;')}</text>`
  // Long titles shrink: ten characters keep size 44, while twenty get 700 / 20 = 35.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 760 320" width="760" height="320" preserveAspectRatio="xMidYMid slice">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="hsl(${hue} 62% 38%)"/><stop offset="1" stop-color="hsl(${hue + 26} 72% 56%)"/></linearGradient></defs>
<rect width="760" height="320" fill="url(#g)"/>
<circle cx="${side + 130}" cy="160" r="190" fill="#fff" opacity=".12"/><circle cx="${side + 130}" cy="160" r="130" fill="#fff" opacity=".14"/>
<g transform="translate(${side + 130} 160) scale(7) translate(-16 -16)">${emojis.icons[thing]?.body ?? ''}</g>
${drawText(title, 146, Math.min(44, 700 / title.length), 700)}${drawText(line, 196, 26, 500)}</svg>`
}

/** Draws a face or a sender's icon on a pale background. */
function drawPortrait(icon: string) {
  const hue = hash(icon) % 360
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200" width="200" height="200">
<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="hsl(${hue} 70% 90%)"/><stop offset="1" stop-color="hsl(${hue} 58% 78%)"/></linearGradient></defs>
<rect width="200" height="200" fill="url(#g)"/><g transform="translate(38 38) scale(3.9)">${emojis.icons[icon]!.body}</g></svg>`
}

/** Icons of items that stand next to a dish. */
const SIDE_ITEMS = [
  'teapot',
  'hot-beverage',
  'flatbread',
  'lemon',
  'honey-pot',
  'bowl-with-spoon',
  'leafy-green',
  'potted-plant',
]

/** Draws a dish on a restaurant table, with lamps and windows in the background. */
function drawTable(dish: string, number: number) {
  const hue = [20, 34, 150, 178, 350, 205][number % 6]!
  const side = (number >>> 4) % 2 ? 1 : -1
  // Icons measure 32 units, hence the scale of size / 32. The item stands on the line foot: the
  // dish with x 300, foot 394 and size 272 is scaled by 8.5 and has its top left corner at 164,
  // 135.6.
  const drawItem = (icon: string, x: number, foot: number, size: number) =>
    `<ellipse cx="${x}" cy="${foot - 3}" rx="${size * 0.46}" ry="${size * 0.07}" opacity=".22"/><g transform="translate(${x - size / 2} ${foot - size * 0.95}) scale(${size / 32})">${emojis.icons[icon]!.body}</g>`
  const window = (x: number) =>
    `<path d="M${x} 250V130q0-50 50-84 50 34 50 84v120z" fill="hsl(200 62% 90%)"/><path d="M${x + 50} 46v204M${x} 150h100" stroke="hsl(${hue} 34% 62%)" stroke-width="5"/>`
  const lamp = (x: number, y: number) =>
    `<path d="M${x} 0v${y}" stroke="hsl(${hue} 30% 34%)" stroke-width="3"/><circle cx="${x}" cy="${y + 16}" r="58" fill="#ffdf8e" opacity=".28"/><path d="M${x - 17} ${y + 26}q0-26 17-32 17 6 17 32l-9 14h-16z" fill="#ffcf5c"/><path d="M${x - 10} ${y - 4}h20" stroke="hsl(${hue} 30% 34%)" stroke-width="7" stroke-linecap="round"/>`
  const shift = (number >>> 6) % 60
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 450" width="720" height="540">
<defs><linearGradient id="wall" y2="1" x2="0"><stop stop-color="hsl(${hue} 44% 70%)"/><stop offset="1" stop-color="hsl(${hue} 52% 84%)"/></linearGradient>
<linearGradient id="table" y2="1" x2="0"><stop stop-color="hsl(26 46% 56%)"/><stop offset="1" stop-color="hsl(22 50% 40%)"/></linearGradient></defs>
<path fill="url(#wall)" d="M0 0h600v450H0z"/><g opacity=".8">${[-70, 110, 290, 470].map(x => window(x + shift)).join('')}</g>
${[90, 330, 520].map((x, index) => lamp(x + shift / 2, 34 + ((number >>> (index * 2)) % 4) * 12)).join('')}
<path fill="url(#table)" d="M0 292h600v158H0z"/><path d="M0 294h600" stroke="#fff" stroke-width="4" opacity=".25"/><path d="M0 346h600M0 404h600" stroke="hsl(20 50% 34%)" stroke-width="2" opacity=".35"/>
${drawItem(SIDE_ITEMS[(number >>> 8) % SIDE_ITEMS.length]!, 300 + side * 196, 342, 118)}${drawItem(SIDE_ITEMS[(number >>> 12) % SIDE_ITEMS.length]!, 300 - side * 214, 356, 92)}
<ellipse cx="300" cy="392" rx="166" ry="29" opacity=".2"/><ellipse cx="300" cy="384" rx="160" ry="27" fill="#fff"/><ellipse cx="300" cy="381" rx="126" ry="18" fill="hsl(${hue} 40% 90%)"/>
${drawItem(dish, 300, 394, 272)}</svg>`
}

/**
 * Draws a photo of an album: "istanbul~3~600x800" is the place, the number and the size. Some show the place and some a
 * table there.
 */
function drawAlbumPhoto(seed: string) {
  const [view = '', index, shape = ''] = seed.split('~')
  const [width, height] = shape.split('x')
  const number = Number(index)
  const { icons } = ICONS_BY_KIND.food!
  const isTable = number % 4 === 3
  const scene =
    (isTable ? drawTable(icons[hash(seed) % icons.length]!, hash(seed)) : readDrawing(`views/${view}`)) ?? ''
  // Views are 900 by 700, of which photos show the whole, 70% or 50%. A table is only 600 by 450,
  // so 0.66 fits the frame to it: 900 × 0.66 = 594 and 682 × 0.66 is about 450.
  const zoom = isTable ? 0.66 : [1, 0.7, 0.5][number % 3]!
  // Moves the cut-out without leaving the view, as the factors (number % 5) / 4 and (number % 4) /
  // 3 end at 1. Photo 1 has zoom 0.7 and starts at 900 × 0.3 / 4 = 67.5 from the left and 700 ×
  // 0.3 / 3 = 70 from the top.
  const [left, top] = isTable ? [0, 0] : [(900 * (1 - zoom) * (number % 5)) / 4, (700 * (1 - zoom) * (number % 4)) / 3]
  const light = ['#fff', '#ffb35c', '#2b4a9b', '#ff7d9c'][(number >>> 1) % 4]
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${left} ${top} ${900 * zoom} ${(isTable ? 682 : 700) * zoom}" preserveAspectRatio="xMidYMid slice">
${scene.replace(/^<svg[^>]*>|<\/svg>\s*$/g, '')}<path fill="${light}" opacity="${number > 2 ? 0.16 : 0}" d="M0 0h900v700H0z"/></svg>`
}

/**
 * Draws an icon on a coloured background, which is always the same for the same seed. A seed can name the icon
 * ("pizza-12"). Some kinds of pictures have their own drawings.
 */
function drawPicture(kind: string, seed: string) {
  if (kind === 'album') return drawAlbumPhoto(seed)
  if (kind === 'person' && emojis.icons[seed]) return drawPortrait(seed)
  if (kind === 'icon') return drawIcon(seed)
  if (kind === 'banner') return drawBanner(seed)
  if (kind === 'packages') return drawPackage(seed)
  // Reached by kinds without a function of their own, and by persons whose seed is not an emoji
  // name. A stored drawing takes precedence over a generated one.
  const drawing = readDrawing(`${kind}/${seed}`)
  if (drawing) return drawing
  const number = hash(seed)
  const { icons, hues } = ICONS_BY_KIND[kind] ?? { icons: [], hues: [150, 200, 260, 320, 20] }
  const hue = hues[number % hues.length]!
  const iconName = seed.replace(/-\d+$/, '')
  // A seed such as "teapot-12" names its icon once the number is cut off; if there is no such
  // icon, the hash picks one of the kind's own. For a kind without icons the index is taken modulo
  // 1, which finds undefined in the empty list and leads to the initial below.
  const icon = icons.length && emojis.icons[iconName] ? iconName : icons[(number >>> 4) % (icons.length || 1)]
  // a seed with a number is a restaurant's own photo
  if (kind === 'food' && icon && iconName !== seed) return drawTable(icon, number)
  const turn = ((number >>> 8) % 25) - 12
  const size = 250 + ((number >>> 12) % 60)
  const content = icon
    ? `<ellipse cx="200" cy="${205 + size / 2.6}" rx="${size / 2.4}" ry="16" fill="#000" opacity=".1"/>
       <g transform="translate(200 200) rotate(${turn}) scale(${size / 32}) translate(-16 -16)">${emojis.icons[icon]!.body}</g>`
    : `<text x="200" y="200" dy=".36em" text-anchor="middle" font-family="system-ui,sans-serif" font-size="190" fill="#fff">${getInitial(seed)}</text>`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400" width="400" height="400" preserveAspectRatio="xMidYMid slice">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="hsl(${hue} 78% ${icon ? 84 : 62}%)"/><stop offset="1" stop-color="hsl(${hue + 24} 70% ${icon ? 66 : 46}%)"/></linearGradient></defs>
<rect width="400" height="400" fill="url(#g)"/>
<circle cx="${(number >>> 3) % 400}" cy="${(number >>> 9) % 160}" r="130" fill="#fff" opacity=".16"/>
<circle cx="${(number >>> 5) % 400}" cy="360" r="90" fill="#fff" opacity=".1"/>
${content}</svg>`
}

/**
 * Holds promises, not finished buffers, so requests that arrive during a conversion share it.
 * Entries stay for the life of the process.
 */
const pictures = new Map<string, Promise<Buffer<ArrayBuffer>>>()

/** Returns a sample picture as JPEG. */
export function getPicture(kind: string, seed: string) {
  const name = `${kind}/${seed}`
  let picture = pictures.get(name)
  if (!picture)
    pictures.set(
      name,
      (picture = sharp(Buffer.from(drawPicture(kind, seed)))
        .jpeg({ quality: 84 })
        .toBuffer()),
    )
  return picture
}
