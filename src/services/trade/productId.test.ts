import { afterEach, expect, test, vi } from 'vitest'
import { reserveProductId } from '@/api/trade'
import { forgetUser } from '@/utils/storage/personal'
import { reservedProductId } from './productId'

vi.mock('@/api/trade', () => ({ reserveProductId: vi.fn() }))
const answers = (data: object) => vi.mocked(reserveProductId).mockResolvedValueOnce({ code: 200, data })
afterEach(() => void vi.useRealTimers())

test('photos share one id for as long as the server keeps it, and no other user gets it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  answers({ productId: 'P1', expiresIn: 60 })
  expect(await Promise.all([reservedProductId(), reservedProductId()])).toEqual(['P1', 'P1'])
  vi.setSystemTime(Date.now() + 59_000)
  expect(await reservedProductId()).toBe('P1')
  vi.setSystemTime(Date.now() + 2000)
  answers({})
  await expect(reservedProductId()).rejects.toThrow('No product number could be created. Please try again.')

  answers({ productId: 'P2', expiresIn: 60 })
  const late = reservedProductId()
  forgetUser()
  expect(await late).toBe('P2')
  answers({ productId: 'P3', expiresIn: 60 })
  expect(await reservedProductId()).toBe('P3')
  expect(reserveProductId).toHaveBeenCalledTimes(4)
})
