/*
 * Draws a food package in front of a blurred shop shelf and returns it as SVG text. drawPackage
 * loads the package's own drawing and adds up the characters of its id to get a seed. drawShelf
 * derives heights and colours from that seed, so the same id gives the same shelf each time.
 */
import { existsSync, readFileSync } from 'node:fs'

const COLORS = [
  '#e9ecef',
  '#c77dff',
  '#90be6d',
  '#f28482',
  '#4d908e',
  '#577590',
  '#f6bd60',
  '#f8961e',
  '#f9c74f',
  '#84a59d',
]

/** Draws other products in the background, out of focus. `seed` changes their position. */
function drawShelf(seed: number) {
  const goods = [0, 1].flatMap(board =>
    Array.from({ length: 9 }, (_, place) => {
      // Between 190 and 253, which is less than the 315 between the two boards, so the lower goods
      // stay clear of the upper board.
      const height = 190 + ((seed * 7 + place * 31 + board * 17) % 64)
      const [x, foot] = [place * 106 - 20, 260 + board * 315]
      return `<rect x="${x}" y="${foot - height}" width="92" height="${height}" rx="10" fill="${COLORS[(seed + place + board * 9) % COLORS.length]}"/>
<rect x="${x + 14}" y="${foot - height + 30}" width="62" height="42" rx="8" fill="#fff" opacity=".65"/>`
    }),
  )
  return `<g filter="url(#far)">${goods.join('')}<path fill="#d9dde2" d="M-20 258h960v24H-20zM-20 573h960v24H-20z"/></g>`
}

/** Draws a food package like a photo taken in a shop. */
export function drawPackage(id: string) {
  const file = new URL(`drawings/packages/${id}.svg`, import.meta.url)
  // An id with other characters never reaches the file system; like a missing file, it leaves the
  // shelf without a package. The outer svg tags go because the drawing is nested in a new one.
  const drawing =
    /^[\w-]+$/.test(id) && existsSync(file) ? readFileSync(file, 'utf8').replace(/^<svg[^>]*>|<\/svg>\s*$/g, '') : ''
  const seed = [...id].reduce((sum, letter) => sum + letter.codePointAt(0)!, 0)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 900 600" width="900" height="600">
<defs><filter id="far" x="-10%" y="-10%" width="120%" height="120%"><feGaussianBlur stdDeviation="13"/></filter><filter id="near"><feGaussianBlur stdDeviation="9"/></filter>
<radialGradient id="light" cy=".35" r=".8"><stop stop-color="#fff" stop-opacity=".34"/><stop offset="1" stop-color="#101828" stop-opacity=".3"/></radialGradient></defs>
<path fill="#eef1f4" d="M0 0h900v600H0z"/>${drawShelf(seed)}<path fill="url(#light)" d="M0 0h900v600H0z"/>
<ellipse cx="450" cy="530" rx="200" ry="20" opacity=".28" filter="url(#near)"/>${drawing}</svg>`
}
