import { existsSync, readFileSync } from 'node:fs'

const fileOf = (name: string) => new URL(`drawings/${name}.svg`, import.meta.url)

/**
 * Returns the URL of a drawing for the sample data: `getDrawingUrl('goods/honey')` is drawings/goods/honey.svg, served
 * as JPEG. The folders contain shop products (`goods`), bulk offers (`offers`), company `logos`, food `packages` and
 * places (`views`). People and dishes need no drawing: /pictures/person/ accepts any icon of fluent-emoji-flat
 * ("man-beard-medium.jpg"), and /pictures/food/ any dish, which is shown on a restaurant table if a number follows
 * ("pizza-12.jpg").
 */
export function getDrawingUrl(name: `${'goods' | 'offers' | 'logos' | 'packages' | 'views'}/${string}`) {
  if (!existsSync(fileOf(name))) throw new Error(`sandbox/drawings has no ${name}.svg`)
  return `/pictures/${name}.jpg`
}

/** Returns a drawing, or undefined if there is none with this name. */
export const readDrawing = (name: string) =>
  /^\w+\/[\w-]+$/.test(name) && existsSync(fileOf(name)) ? readFileSync(fileOf(name), 'utf8') : undefined
