/*
 * Runs a category response through getTradeCateTree and addUniqueCode to check the codes and
 * levels that come out.
 */
import { expect, test, vi } from 'vitest'
import { getTradeCateTree } from '@/api/trade'
import { backend } from '@/utils/server/backend'
import { addUniqueCode } from './categoryCodes'

test('category codes are derived from positions in the response, including categories without a name', async () => {
  const createCategory = (id: number) => ({ id, cateName: `C${id}` })
  // The first entry has no name and is missing from the result, yet keeps its position: the next
  // one gets code 2, not 1.
  const response = [
    { id: 7 },
    createCategory(7),
    {
      ...createCategory(3),
      cateCode: 'T3',
      children: [createCategory(40), { ...createCategory(41), children: [createCategory(5), createCategory(6)] }],
    },
  ]
  // Applies the schema passed by the caller, so the real parsing runs without a request.
  vi.spyOn(backend, 'get').mockImplementation(
    async (_path, _query, options) => ({ code: 200, data: options!.schema!(response) }) as never,
  )
  const [secondCategory, thirdCategory] = addUniqueCode((await getTradeCateTree()).data)
  expect(secondCategory).toMatchObject({ code: 2, level: 1 })
  // Codes grow by two digits per level: 3 * 100 + 2 = 302, then 302 * 100 + 1 = 30201.
  expect(thirdCategory).toMatchObject({
    code: 3,
    cateCode: 'T3',
    children: [
      { code: 301, level: 2 },
      { code: 302, children: [{ code: 30201 }, { id: 6, code: 30202, level: 3 }] },
    ],
  })
})
