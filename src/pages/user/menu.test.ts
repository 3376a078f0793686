import { expect, test } from 'vitest'
import { groupMenuEntries, getSupportIconUrl } from './menu'

const createEntry = (url: string, group?: string) => ({
  name: url,
  pic: `${url}.png`,
  url: `/pages/${url}/index`,
  group,
})
const getNames = (groups: ReturnType<typeof groupMenuEntries>) =>
  groups.map(([heading, entries]) => [heading, ...entries.map(({ name }) => name)])

test('the menu hides customer service, and shows the promoter centre only to promoters', () => {
  const menu = [
    createEntry('users/service_hours'),
    createEntry('sale', 'Shop'),
    createEntry('users/user_spread_user'),
    createEntry('help'),
    createEntry('service'),
    createEntry('cart', 'Shop'),
  ]
  expect(getNames(groupMenuEntries(menu))).toEqual([
    ['', 'users/service_hours', 'help'],
    ['Shop', 'sale', 'cart'],
  ])
  expect(getNames(groupMenuEntries(menu, true))[0]).toEqual([
    '',
    'users/service_hours',
    'users/user_spread_user',
    'help',
  ])
  expect(getSupportIconUrl(menu)).toBe('service.png')
  expect(getNames(groupMenuEntries([]))).toEqual([['']])
})
