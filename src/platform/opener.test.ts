import { expect, test, vi } from 'vitest'
import { callNumber, canOpen, isWebUrl, openExternally } from './opener'
import { waitForPendingWrites } from './storage'

const { openUrl } = vi.hoisted(() => ({ openUrl: vi.fn(async (_: { url: string }) => ({ completed: true })) }))
vi.mock('./system', () => ({ isNativeApp: true }))
vi.mock('./storage')
vi.mock('@capacitor/app-launcher', () => ({ AppLauncher: { openUrl } }))

test('only web URLs are allowed in frames, and only harmless schemes outside the app', () => {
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
  expect(addresses.filter(isWebUrl)).toEqual(addresses.slice(0, 2))
  expect(addresses.filter(address => canOpen(address))).toEqual(addresses.slice(0, 4))
})

test('other apps open only after all writes have finished; phone numbers keep their plus sign', async () => {
  let written = () => {}
  vi.mocked(waitForPendingWrites).mockReturnValueOnce(new Promise(resolve => (written = resolve)))
  const opening = openExternally('https://paypal.example/pay')
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(openUrl).not.toHaveBeenCalled()
  written()
  expect(await opening).toBe(true)
  for (const number of ['+60 (3) 1234-5678', '+44 (0)20 7946 0958', '+39 (0)6 6988 3860', '(0)30 / 1234567'])
    await callNumber(number)
  expect(openUrl.mock.calls.map(([{ url }]) => url)).toEqual([
    'https://paypal.example/pay',
    'tel:+60312345678',
    'tel:+442079460958',
    'tel:+390669883860',
    'tel:0301234567',
  ])
})
