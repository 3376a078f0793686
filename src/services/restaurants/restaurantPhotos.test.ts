import { expect, test } from 'vitest'
import { compressRestaurantPhoto } from './restaurantPhotos'

const MB = 1_048_576
const file = (megabytes: number, type = 'image/heic') => ({ size: megabytes * MB, type }) as File

test.each([
  ['2 MB that shrink to 1 MB are pressed once', 2, [1], [0.8]],
  ['3 MB', 3, [0.4], [0.7]],
  ['5 MB that stay heavy are pressed again, but no third time', 5, [1.2, 1.1], [0.6, 0.5]],
  ['a photo that cannot be read goes as it is', 5, [undefined, undefined], [0.6, 0.5]],
  ['a second pass that fails leaves the first', 3, [1.2, undefined], [0.7, 0.5]],
])('%s', async (_, picked, results, wanted) => {
  const asked: unknown[] = []
  const sizes = [...results]
  const photo = await compressRestaurantPhoto(file(picked), async (_photo, { quality, width, height }) => {
    expect([width, height]).toEqual([768, 576])
    asked.push(quality)
    const size = sizes.shift()
    if (!size) throw new Error('unreadable')
    return file(size)
  })
  expect(asked).toEqual(wanted)
  expect(photo.size / MB).toBe(results.filter(Boolean).at(-1) ?? picked)
})

test('a document is no photo', async () => {
  await expect(compressRestaurantPhoto(file(1, 'application/pdf'))).rejects.toThrow('pdf')
})
