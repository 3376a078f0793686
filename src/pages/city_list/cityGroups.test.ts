import { expect, test } from 'vitest'
import type { CityRecord } from '@/api/city'
import { groupCities, loadPinyin, searchCities } from './cityGroups'

const createCity = (name: string, localName = name) => ({ cityId: name.length, name, localName }) as CityRecord
const formatGroups = (groups: ReturnType<typeof groupCities>) =>
  groups.map(({ letter, items }) => `${letter}: ${items.map(({ name }) => name).join(', ')}`)

test('cities are grouped by the first letter of their names, Chinese names by their pinyin', async () => {
  const toPinyin = await loadPinyin()
  const cities = [
    createCity('西安'),
    createCity('Xining'),
    createCity('重庆'),
    createCity('abha'),
    createCity('Cairo'),
    createCity('جدة'),
    createCity('6th October City'),
  ]
  expect(formatGroups(groupCities(cities, toPinyin))).toEqual([
    '6: 6th October City',
    'A: abha',
    'C: 重庆, Cairo',
    'X: 西安, Xining',
    'ج: جدة',
  ])
})

test('a search matches names, local names and their pinyin', async () => {
  const toPinyin = await loadPinyin()
  const cities = [createCity('Canton', '广州'), createCity('Guilin', '桂林'), createCity('Jeddah', 'جدة')]
  const search = (query: string) => formatGroups(searchCities(cities, query, toPinyin))
  expect(search('GUANG')).toEqual(['G: Canton'])
  expect(search('林')).toEqual(['G: Guilin'])
  expect(search('جد')).toEqual(['ج: Jeddah'])
  expect(search('nowhere')).toEqual([])
  expect(search(' ')).toEqual(['C: Canton', 'G: Guilin', 'J: Jeddah'])
})
