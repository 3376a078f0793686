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
])('the text colour on %s is %s', (colour, textColour) => {
  expect(getReadableColors(colour)).toEqual(textColour && { background: colour, color: textColour })
})
