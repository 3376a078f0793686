import { expect, test } from 'vitest'
import { pages } from '@/config/pages'
import { screenFiles } from './screenFiles'

test('every route has its file, and every screen its route', () => {
  const screens = Object.keys(screenFiles).map(file => file.replace(/^\.\.|\.vue$/g, ''))
  expect(screens.sort()).toEqual(
    Object.keys(pages)
      .filter(path => path !== '/pages/index/index')
      .sort(),
  )
})
