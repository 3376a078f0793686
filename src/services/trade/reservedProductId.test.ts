import { afterEach, expect, test, vi } from 'vitest'
import { reserveProductId } from '@/api/trade'
import { clearUserData } from '@/utils/storage/personal'
import { getReservedProductId } from './reservedProductId'

vi.mock('@/api/trade', () => ({ reserveProductId: vi.fn() }))
const mockResponse = (data: object) => vi.mocked(reserveProductId).mockResolvedValueOnce({ code: 200, data })
afterEach(() => void vi.useRealTimers())

test('a reserved product id is reused until it expires, but not for another user', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  mockResponse({ productId: 'P1', expiresIn: 60 })
  expect(await Promise.all([getReservedProductId(), getReservedProductId()])).toEqual(['P1', 'P1'])
  vi.setSystemTime(Date.now() + 59_000)
  expect(await getReservedProductId()).toBe('P1')
  vi.setSystemTime(Date.now() + 2000)
  mockResponse({})
  await expect(getReservedProductId()).rejects.toThrow('No product number could be created. Please try again.')

  mockResponse({ productId: 'P2', expiresIn: 60 })
  const pendingId = getReservedProductId()
  clearUserData()
  expect(await pendingId).toBe('P2')
  mockResponse({ productId: 'P3', expiresIn: 60 })
  expect(await getReservedProductId()).toBe('P3')
  expect(reserveProductId).toHaveBeenCalledTimes(4)
})
