import { expect, test } from 'vitest'
import type { CityRecord } from '@/api/city'
import { groupCities, loadPinyin, searchCities } from './cityGroups'

const city = (name: string, localName = name) => ({ cityId: name.length, name, localName }) as CityRecord
const format = (groups: ReturnType<typeof groupCities>) => groups.map(({ letter, items }) => `${letter}: ${items.map(({ name }) => name).join(', ')}`)

test('cities are grouped by the first letter of their names, Chinese names by their pinyin', async () => {
  const toPinyin = await loadPinyin()
  const cities = [city('西安'), city('Xining'), city('重庆'), city('abha'), city('Cairo'), city('جدة'), city('6th October City')]
  expect(format(groupCities(cities, toPinyin))).toEqual(['6: 6th October City', 'A: abha', 'C: 重庆, Cairo', 'X: 西安, Xining', 'ج: جدة'])
})

test('a search finds names, local names and their pinyin', async () => {
  const toPinyin = await loadPinyin()
  const cities = [city('Canton', '广州'), city('Guilin', '桂林'), city('Jeddah', 'جدة')]
  const search = (query: string) => format(searchCities(cities, query, toPinyin))
  expect(search('GUANG')).toEqual(['G: Canton'])
  expect(search('林')).toEqual(['G: Guilin'])
  expect(search('جد')).toEqual(['ج: Jeddah'])
  expect(search('nowhere')).toEqual([])
  expect(search(' ')).toEqual(['C: Canton', 'G: Guilin', 'J: Jeddah'])
})
