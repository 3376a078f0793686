import { expect, test } from 'vitest'
import { clearHistoryCities, getHistoryCities, updateHistoryCities } from './cityHistory'

test('the last five selected cities are stored without duplicates, the latest first', () => {
  for (const cityId of [1, 2, 3, 4, 2, 5, 6]) updateHistoryCities({ cityId, name: `City ${cityId}` })
  expect(getHistoryCities().map(({ cityId }) => cityId)).toEqual([6, 5, 2, 4, 3])
  clearHistoryCities()
  expect(getHistoryCities()).toEqual([])
})
