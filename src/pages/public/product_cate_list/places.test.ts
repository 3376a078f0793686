/*
 * Checks the numbering of categories from the server's response to the finished tree.
 */
import { expect, test, vi } from 'vitest'
import { getTradeCateTree } from '@/api/trade'
import { backend } from '@/utils/server/backend'
import { addUniqueCode } from './places'

test('a category is numbered by its place among its siblings, also behind one without a name', async () => {
  const leaf = (id: number) => ({ id, cateName: `C${id}` })
  const tree = [{ id: 7 }, leaf(7), { ...leaf(3), cateCode: 'T3', children: [leaf(40), { ...leaf(41), children: [leaf(5), leaf(6)] }] }]
  // The stub calls the reader it is given, so places are assigned by the real parsing code.
  vi.spyOn(backend, 'get').mockImplementation(async (_path, _query, options) => ({ code: 200, data: options!.read!(tree) }) as never)
  // The nameless entry is dropped, so the first result is the second category.
  const [second, third] = addUniqueCode((await getTradeCateTree()).data)
  expect(second).toMatchObject({ code: 2, level: 1 })
  // The last leaf gets 302 * 100 + 2 = 30202.
  expect(third).toMatchObject({ code: 3, cateCode: 'T3', children: [{ code: 301, level: 2 }, { code: 302, children: [{ code: 30201 }, { id: 6, code: 30202, level: 3 }] }] })
})
