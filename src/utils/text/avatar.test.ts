import { expect, test } from 'vitest'
import { generateAvatar } from './avatar'

test.each([
  [' abc ', 'A', 'hsl(234, 94%, 54%)'],
  ['Green Valley Trading', 'G', 'hsl(171, 91%, 51%)'],
  ['张伟', '张', 'hsl(87, 97%, 57%)'],
  ['ab张', 'a', 'hsl(7, 77%, 57%)'],
  ['  ', 'U', '#007AFF'],
  [undefined, 'U', '#007AFF'],
])('the avatar of %j', (name, initial, bgColor) => {
  expect(generateAvatar(name)).toEqual({ initial, bgColor })
})

test('an emoji is a valid initial', () => {
  expect(generateAvatar('🌙 Noor').initial).toBe('🌙')
})
