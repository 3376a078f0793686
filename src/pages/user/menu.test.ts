import { expect, test } from 'vitest'
import { groupMenuEntries, getSupportIconUrl } from './menu'

const entry = (url: string, group?: string) => ({ name: url, pic: `${url}.png`, url: `/pages/${url}/index`, group })
const getNames = (groups: ReturnType<typeof groupMenuEntries>) => groups.map(([heading, entries]) => [heading, ...entries.map(({ name }) => name)])

test('the menu keeps the server’s order, without customer service, and with the promoter centre only for promoters', () => {
  const menu = [entry('users/service_hours'), entry('sale', 'Shop'), entry('users/user_spread_user'), entry('help'), entry('service'), entry('cart', 'Shop')]
  expect(getNames(groupMenuEntries(menu))).toEqual([
    ['', 'users/service_hours', 'help'],
    ['Shop', 'sale', 'cart'],
  ])
  expect(getNames(groupMenuEntries(menu, true))[0]).toEqual(['', 'users/service_hours', 'users/user_spread_user', 'help'])
  expect(getSupportIconUrl(menu)).toBe('service.png')
  expect(getNames(groupMenuEntries([]))).toEqual([['']])
})
