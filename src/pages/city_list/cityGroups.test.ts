import { expect, test } from 'vitest'
import type { CityRecord } from '@/api/city'
import { allCities, findCities, loadPinyin } from './cityGroups'

const city = (name: string, localName = name) => ({ cityId: name.length, name, localName }) as CityRecord
const shape = (groups: ReturnType<typeof allCities>) => groups.map(({ letter, items }) => `${letter}: ${items.map(({ name }) => name).join(', ')}`)

test('cities stand under the letter that their names begin with, Chinese ones by their sound', async () => {
  const toPinyin = await loadPinyin()
  const cities = [city('西安'), city('Xining'), city('重庆'), city('abha'), city('Cairo'), city('جدة'), city('6th October City')]
  expect(shape(allCities(cities, toPinyin))).toEqual(['6: 6th October City', 'A: abha', 'C: 重庆, Cairo', 'X: 西安, Xining', 'ج: جدة'])
})

test('a search finds names, local names and their pinyin', async () => {
  const toPinyin = await loadPinyin()
  const cities = [city('Canton', '广州'), city('Guilin', '桂林'), city('Jeddah', 'جدة')]
  const found = (search: string) => shape(findCities(cities, search, toPinyin))
  expect(found('GUANG')).toEqual(['G: Canton'])
  expect(found('林')).toEqual(['G: Guilin'])
  expect(found('جد')).toEqual(['ج: Jeddah'])
  expect(found('nowhere')).toEqual([])
  expect(found(' ')).toEqual(['C: Canton', 'G: Guilin', 'J: Jeddah'])
})
