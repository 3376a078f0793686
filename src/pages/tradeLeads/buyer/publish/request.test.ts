import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { faultsOf, freshRequest, mapToTradeLeadRequest, stillInTime } from './request'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())
const today = (date: string) => vi.setSystemTime(new Date(`${date}T23:30`))

test.each([
  ['2026-12-20', '2027-01-20'],
  ['2027-01-31', '2027-03-03'],
  ['2028-01-31', '2028-03-02'],
])('on %s a request usually stands until %s', (date, deadline) => {
  today(date)
  expect(freshRequest().deadline).toBe(deadline)
})

test('a deadline is tomorrow at the earliest and in ninety days at the latest', () => {
  today('2026-12-20')
  const said = (deadline: string) => faultsOf({ ...freshRequest(), deadline }, true, false).deadline || ''
  expect(['', '2026-12-20', '2026-12-21', '2027-03-20', '2027-03-21'].map(said)).toEqual([
    ...['Please select a deadline', 'Deadline cannot be earlier than tomorrow', '', '', 'Deadline cannot exceed 90 days'],
  ])
  expect(['2026-12-20', '2026-12-27', ''].map(stillInTime)).toEqual(['2027-01-20', '2026-12-27', '2027-01-20'])
})

test('what is typed goes out as the server reads it', () => {
  const form = { ...freshRequest(), productName: ' Dates ', quantity: '0,5', certInput: 'ISO, Halal ,' }
  expect(mapToTradeLeadRequest(form, [])).toMatchObject({ productName: ' Dates ', quantity: 0.5, certTypes: ['ISO', 'Halal', ''], region: '', images: [] })
  expect(mapToTradeLeadRequest({ ...form, certInput: '' }, []).certTypes).toEqual([])
  expect(['0', '-1', 'ten', '0,5'].map(quantity => Boolean(faultsOf({ ...form, quantity }, true, false).quantity))).toEqual([true, true, true, false])
})
