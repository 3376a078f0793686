import { expect, test } from 'vitest'
import { groundOf } from './ground'

test.each([
  ['#FDECED', '#000'],
  ['#818181', '#000'],
  ['#808080', '#fff'],
  ['#7b1fa2', '#fff'],
  ['#fff', undefined],
  ['red; display: none', undefined],
  [undefined, undefined],
])('on %s stands %s', (colour, ink) => {
  expect(groundOf(colour)).toEqual(ink && { background: colour, color: ink })
})
