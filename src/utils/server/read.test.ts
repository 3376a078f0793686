import { afterAll, expect, test, vi } from 'vitest'
import {
  either,
  flag,
  id,
  list,
  milliseconds,
  number,
  oneOf,
  page,
  record,
  dictionary,
  text,
  utcMilliseconds,
} from './read'

const dish = record({ id, name: text }, { price: number, isNew: flag, kind: oneOf('soup', 'rice'), tags: list(text) })

test('malformed data is converted to the declared type or dropped', () => {
  expect(
    list(dish)([
      null,
      'soup',
      { id: 1 },
      { id: '', name: 'No id' },
      { id: 2, name: 100, price: '12.50', isNew: 1, kind: 'soup', tags: [null, 'hot', 5, {}], note: 'kept' },
      { id: 'a', name: '', price: 'soon', isNew: 'perhaps', kind: 'stew', tags: 'hot' },
    ]),
  ).toEqual([
    { id: 2, name: '100', price: 12.5, isNew: true, kind: 'soup', tags: ['hot', '5'], note: 'kept' },
    { id: 'a', name: '', tags: [] },
  ])
  expect([null, undefined, 'none', {}].map(list(dish))).toEqual([[], [], [], []])
  expect([null, [], 'none', { name: 'No id' }].map(dish)).toEqual([undefined, undefined, undefined, undefined])
  expect([Number.NaN, '', ' ', null, {}, '1e3'].map(number)).toEqual([
    undefined,
    undefined,
    undefined,
    undefined,
    undefined,
    1000,
  ])
  expect(dictionary(number)({ a: '1', b: null })).toEqual({ a: 1 })
  expect(list(either(dish, text))(['x', { id: 1, name: 'y' }])).toEqual(['x', { id: 1, name: 'y', tags: [] }])
})

test('paged responses are read with or without counts', () => {
  expect(page(text)({ list: ['a', null], total: '2', totalPage: {} })).toEqual({
    list: ['a'],
    receivedCount: 2,
    total: 2,
  })
  expect(page(text)(['a'])).toEqual({ list: ['a'], receivedCount: 1 })
  expect(page(text)(null)).toEqual({ list: [] })
})

vi.stubEnv('TZ', 'Asia/Kuala_Lumpur')
afterAll(() => void vi.unstubAllEnvs())

test('timestamps and dates are converted to milliseconds; dates without a time zone are local or, with `utcMilliseconds`, UTC', () => {
  const evening = new Date(2027, 0, 31, 21, 5, 9).getTime()
  expect(
    [
      evening,
      String(evening),
      evening / 1000,
      '2027-01-31 21:05:09',
      '2027/1/31 21:05:09',
      '2027-01-31T21:05:09.250',
    ].map(milliseconds),
  ).toEqual(Array(6).fill(evening))
  expect(
    ['2027-01-31', '2027-01-31 21:05', '2027-01-31T21:05:09Z', '2027-01-31T21:05:09+08:00'].map(milliseconds),
  ).toEqual(
    [
      new Date(2027, 0, 31),
      new Date(2027, 0, 31, 21, 5),
      Date.UTC(2027, 0, 31, 21, 5, 9),
      Date.UTC(2027, 0, 31, 13, 5, 9),
    ].map(Number),
  )
  expect(['2027-01-31 13:05:09', '2027-01-31T13:05:09Z', evening / 1000].map(utcMilliseconds)).toEqual(
    Array(3).fill(evening),
  )
  expect([null, '', 0, 'soon', '0', {}, undefined].map(milliseconds)).toEqual(Array(7).fill(undefined))
})
