import { existsSync, readFileSync } from 'node:fs'

const fileOf = (name: string) => new URL(`drawings/${name}.svg`, import.meta.url)

/**
 * The address of a drawing for the sample data: `drawing('goods/honey')` is drawings/goods/honey.svg, served as a photo.
 * There are shop goods (`goods`), offers in bulk (`offers`), company marks (`logos`), food `packages` and places (`views`);
 * a new drawing is a new file there. People need none: /pictures/person/ takes any icon of fluent-emoji-flat
 * ("man-beard-medium.jpg"), and /pictures/food/ any dish, with a number behind it on a restaurant's table ("pizza-12.jpg").
 */
export function drawing(name: `${'goods' | 'offers' | 'logos' | 'packages' | 'views'}/${string}`) {
  if (!existsSync(fileOf(name))) throw new Error(`sandbox/drawings has no ${name}.svg`)
  return `/pictures/${name}.jpg`
}

/** A drawing itself; nothing where there is none of that name. */
export const readDrawing = (name: string) => (/^\w+\/[\w-]+$/.test(name) && existsSync(fileOf(name)) ? readFileSync(fileOf(name), 'utf8') : undefined)
