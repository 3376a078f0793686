import { expect, test } from 'vitest'
import { canOpen, isWebAddress } from './opener'

test('only web addresses stand in frames; the phone’s own schemes may be opened, and nothing that could run', () => {
  const addresses = [
    'https://tesmira.example',
    'HTTP://tesmira.example',
    'tel:+60123',
    'mailto:a@b.example',
    'javascript:alert(1)',
    ' JavaScript:alert(1)',
    'data:text/html,hi',
    'blob:https://tesmira.example/1',
    'file:///etc/hosts',
    '/pages/index/index',
    '',
  ]
  expect(addresses.filter(isWebAddress)).toEqual(addresses.slice(0, 2))
  expect(addresses.filter(address => canOpen(address))).toEqual(addresses.slice(0, 4))
})
