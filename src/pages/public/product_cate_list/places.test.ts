import { expect, test } from 'vitest'
import { addUniqueCode } from './places'

test('a category is numbered by its place among its siblings, whatever the server calls it', () => {
  const leaf = (id: number) => ({ id, cateName: `C${id}`, children: [] })
  const tree = [leaf(7), leaf(7), { ...leaf(3), cateCode: 'T3', children: [leaf(40), { ...leaf(41), children: [leaf(5), leaf(6)] }] }]
  const [, second, third] = addUniqueCode(tree)
  expect(second).toMatchObject({ code: 2, level: 1 })
  expect(third).toMatchObject({ code: 3, cateCode: 'T3', children: [{ code: 301, level: 2 }, { code: 302, children: [{ code: 30201 }, { id: 6, code: 30202, level: 3 }] }] })
})
