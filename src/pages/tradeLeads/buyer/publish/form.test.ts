import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { validateForm, getInitialValues, mapToTradeLeadRequest, replacePastDeadline } from './form'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())
const setToday = (date: string) => vi.setSystemTime(new Date(`${date}T23:30`))

test.each([
  ['2026-12-20', '2027-01-20'],
  ['2027-01-31', '2027-03-03'],
  ['2028-01-31', '2028-03-02'],
])('on %s the default deadline is %s', (date, deadline) => {
  setToday(date)
  expect(getInitialValues().deadline).toBe(deadline)
})

test('a deadline must be between tomorrow and 90 days from now', () => {
  setToday('2026-12-20')
  const getError = (deadline: string) => validateForm({ ...getInitialValues(), deadline }, true, false).deadline || ''
  expect(['', '2026-12-20', '2026-12-21', '2027-03-20', '2027-03-21'].map(getError)).toEqual([
    ...[
      'Please select a deadline',
      'Deadline cannot be earlier than tomorrow',
      '',
      '',
      'Deadline cannot exceed 90 days',
    ],
  ])
  expect(['2026-12-20', '2026-12-27', ''].map(replacePastDeadline)).toEqual(['2027-01-20', '2026-12-27', '2027-01-20'])
})

test('the request contains the quantity as a number and the certificates as a list', () => {
  const form = { ...getInitialValues(), productName: ' Dates ', quantity: '0,5', certInput: 'ISO, Halal ,' }
  expect(mapToTradeLeadRequest(form, [])).toMatchObject({
    productName: ' Dates ',
    quantity: 0.5,
    certTypes: ['ISO', 'Halal', ''],
    region: '',
    images: [],
  })
  expect(mapToTradeLeadRequest({ ...form, certInput: '' }, []).certTypes).toEqual([])
  expect(
    ['0', '-1', 'ten', '0,5'].map(quantity => Boolean(validateForm({ ...form, quantity }, true, false).quantity)),
  ).toEqual([true, true, true, false])
})
