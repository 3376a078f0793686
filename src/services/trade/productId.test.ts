import { afterEach, expect, test, vi } from 'vitest'
import { reserveProductId } from '@/api/trade'
import { clearUserData } from '@/utils/storage/personal'
import { getReservedProductId } from './productId'

vi.mock('@/api/trade', () => ({ reserveProductId: vi.fn() }))
const answers = (data: object) => vi.mocked(reserveProductId).mockResolvedValueOnce({ code: 200, data })
afterEach(() => void vi.useRealTimers())

test('photos share one id for as long as the server keeps it, and no other user gets it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  answers({ productId: 'P1', expiresIn: 60 })
  expect(await Promise.all([getReservedProductId(), getReservedProductId()])).toEqual(['P1', 'P1'])
  vi.setSystemTime(Date.now() + 59_000)
  expect(await getReservedProductId()).toBe('P1')
  vi.setSystemTime(Date.now() + 2000)
  answers({})
  await expect(getReservedProductId()).rejects.toThrow('No product number could be created. Please try again.')

  answers({ productId: 'P2', expiresIn: 60 })
  const late = getReservedProductId()
  clearUserData()
  expect(await late).toBe('P2')
  answers({ productId: 'P3', expiresIn: 60 })
  expect(await getReservedProductId()).toBe('P3')
  expect(reserveProductId).toHaveBeenCalledTimes(4)
})
