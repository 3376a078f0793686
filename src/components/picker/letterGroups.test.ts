import { expect, test } from 'vitest'
import { groupByLetter, filterByText } from './letterGroups'

const formatGroups = (names: string[], language: string) =>
  groupByLetter(names, name => name, language).map(({ letter, items }) => `${letter}: ${items.join(', ')}`)

test('rows are grouped by first letter and sorted for the language', () => {
  expect(formatGroups(['Oman', 'egypt', 'Åland', 'Algeria', 'Austria', 'Eritrea'], 'en')).toEqual([
    'A: Åland, Algeria, Austria',
    'E: egypt, Eritrea',
    'O: Oman',
  ])
  expect(formatGroups(['États-Unis', 'Espagne', 'Égypte', 'Émirats arabes unis'], 'fr-FR')).toEqual([
    'E: Égypte, Émirats arabes unis, Espagne, États-Unis',
  ])
  expect(formatGroups(['Çin', 'Cezayir', 'İran', 'Irak'], 'tr-TR')).toEqual([
    'C: Cezayir',
    'Ç: Çin',
    'I: Irak',
    'İ: İran',
  ])
  expect(formatGroups(['中国', '阿曼', '埃及', '秘鲁', '阿根廷', '不丹'], 'zh-CN')).toEqual([
    'A: 阿根廷, 阿曼, 埃及',
    'B: 不丹, 秘鲁',
    'Z: 中国',
  ])
  expect(formatGroups(['愛爾蘭', '沙烏地阿拉伯', '祕魯', '蘇丹'], 'zh-Hant')).toEqual([
    'A: 愛爾蘭',
    'B: 祕魯',
    'S: 沙烏地阿拉伯, 蘇丹',
  ])
  expect(formatGroups(['مصر', 'اليمن', 'إثيوبيا', 'الأردن', 'تركيا'], 'ar')).toEqual([
    'ا: إثيوبيا, الأردن, اليمن',
    'ت: تركيا',
    'م: مصر',
  ])
})

test('a search checks every text of a row, and ignores upper case and surrounding spaces', () => {
  const rows = [
    { name: 'China', local: '中国', code: '86' },
    { name: 'United Arab Emirates', code: '971' },
  ]
  const search = (query: string) =>
    filterByText(rows, query, row => [row.name, row.local, row.code]).map(row => row.code)
  expect([search(' chi '), search('中'), search('971'), search('+971'), search(' ')]).toEqual([
    ['86'],
    ['86'],
    ['971'],
    [],
    ['86', '971'],
  ])
})
