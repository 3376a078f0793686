import { expect, test, vi } from 'vitest'
import { uploadRestaurantPhoto } from '@/api/restaurant'
import { compressRestaurantPhoto, createRestaurantPhotoUpload } from './restaurantPhotos'

vi.mock('@/api/restaurant', async original => ({ ...(await original<object>()), uploadRestaurantPhoto: vi.fn() }))

const MB = 1_048_576
const file = (megabytes: number, type = 'image/heic') => ({ size: megabytes * MB, type }) as File

test.each([
  ['a photo of 2 MB that shrinks to 1 MB is compressed once', 2, [1], [0.8]],
  ['a photo of 3 MB is compressed with a lower quality', 3, [0.4], [0.7]],
  ['a photo that is still too large is compressed a second time, but not a third', 5, [1.2, 1.1], [0.6, 0.5]],
  ['a photo that cannot be decoded is returned unchanged', 5, [undefined, undefined], [0.6, 0.5]],
  ['if the second compression fails, the result of the first is returned', 3, [1.2, undefined], [0.7, 0.5]],
])('%s', async (_, originalSize, compressedSizes, expectedQualities) => {
  const qualities: unknown[] = []
  const remainingSizes = [...compressedSizes]
  const photo = await compressRestaurantPhoto(file(originalSize), async (_photo, { quality, width, height }) => {
    expect([width, height]).toEqual([768, 576])
    qualities.push(quality)
    const size = remainingSizes.shift()
    if (!size) throw new Error('unreadable')
    return file(size)
  })
  expect(qualities).toEqual(expectedQualities)
  expect(photo.size / MB).toBe(compressedSizes.filter(Boolean).at(-1) ?? originalSize)
})

test('a file that is not a picture is rejected', async () => {
  await expect(compressRestaurantPhoto(file(1, 'application/pdf'))).rejects.toThrow('pdf')
})

test('a photo that the server refuses with the code 0 fails with the server’s reason', async () => {
  vi.mocked(uploadRestaurantPhoto).mockResolvedValue({ code: 0, msg: 'Too dark', data: null })
  await expect(createRestaurantPhotoUpload(1, 'append_image')(file(1), {})).rejects.toThrow('Too dark')
})
