import { expect, test } from 'vitest'
import { truncateToBytes } from './share'

test.each([
  ['Halal', 5, 'Halal'],
  ['Halal food', 8, 'Halal…'],
  ['清真美食', 12, '清真美食'],
  ['清真美食', 11, '清真…'],
  ['a😊😊', 8, 'a😊…'],
])('"%s" in %i bytes is "%s"', (text, limit, cut) => expect(truncateToBytes(text, limit)).toBe(cut))
