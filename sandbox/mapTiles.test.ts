/*
 * Checks that the SVG text of one tile near longitude 101.7 stays below 200,000 characters at five
 * zoom levels.
 */
import { expect, test } from 'vitest'
import { drawTile } from './mapTiles'

test.each([0, 4, 9, 13, 18])('map tiles at zoom level %i are smaller than 200 kB', z => {
  const column = Math.floor(((101.7 + 180) / 360) * 2 ** z)
  expect(drawTile(z, column, Math.floor(2 ** z * 0.49)).length).toBeLessThan(200_000)
})
