import { expect, test } from 'vitest'
import { getReadableColors } from './readableColors'

test.each([
  ['#FDECED', '#000'],
  ['#818181', '#000'],
  ['#808080', '#fff'],
  ['#7b1fa2', '#fff'],
  ['#fff', undefined],
  ['red; display: none', undefined],
  [undefined, undefined],
])('on %s stands %s', (colour, ink) => {
  expect(getReadableColors(colour)).toEqual(ink && { background: colour, color: ink })
})
