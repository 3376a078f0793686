import { expect, test } from 'vitest'
import { pages } from '@/config/pages'
import { screenModules } from './screenFiles'

test('every route has a screen, and every screen a route', () => {
  const screens = Object.keys(screenModules).map(file => file.replace(/^\.\.|\.vue$/g, ''))
  expect(screens.sort()).toEqual(
    Object.keys(pages)
      .filter(path => path !== '/pages/index/index')
      .sort(),
  )
})
