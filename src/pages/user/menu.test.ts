import { expect, test } from 'vitest'
import { groupMenu, supportPicture } from './menu'

const entry = (url: string, group?: string) => ({ name: url, pic: `${url}.png`, url: `/pages/${url}/index`, group })
const names = (groups: ReturnType<typeof groupMenu>) => groups.map(([heading, entries]) => [heading, ...entries.map(({ name }) => name)])

test('the menu keeps the server’s order; the support lends its picture, the promoter centre waits for promoters', () => {
  const menu = [entry('users/service_hours'), entry('sale', 'Shop'), entry('users/user_spread_user'), entry('help'), entry('service'), entry('cart', 'Shop')]
  expect(names(groupMenu(menu))).toEqual([
    ['', 'users/service_hours', 'help'],
    ['Shop', 'sale', 'cart'],
  ])
  expect(names(groupMenu(menu, true))[0]).toEqual(['', 'users/service_hours', 'users/user_spread_user', 'help'])
  expect(supportPicture(menu)).toBe('service.png')
  expect(names(groupMenu([]))).toEqual([['']])
})
