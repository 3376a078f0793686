import { fileURLToPath } from 'node:url'
import { build, type Rolldown } from 'vite'
import { expect, test } from './app'

/** One module of the app as a script of its own, for what only a real browser can do. */
async function bundled(path: string) {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, lib: { entry: fileURLToPath(new URL(`../src/${path}`, import.meta.url)), formats: ['es'] } },
  })) as [Rolldown.RolldownOutput]
  return output[0].code
}

test('a 12-megapixel photo becomes small and upright while the screen stays alive', async ({ page }) => {
  const result = await page.evaluate(async code => {
    const { compressImage } = (await import(URL.createObjectURL(new Blob([code], { type: 'text/javascript' })))) as typeof import('../src/utils/form/compressImage')

    // held upright: the camera wrote it lying, with a note to turn it clockwise; red lies at the left
    const canvas = new OffscreenCanvas(4000, 3000)
    const context = canvas.getContext('2d')!
    context.fillStyle = 'blue'
    context.fillRect(0, 0, 4000, 3000)
    context.fillStyle = 'red'
    context.fillRect(0, 0, 2000, 3000)
    const jpeg = await canvas.convertToBlob({ type: 'image/jpeg' })
    const note = new Uint8Array([0xff, 0xe1, 0, 34, 69, 120, 105, 102, 0, 0, 77, 77, 0, 42, 0, 0, 0, 8, 0, 1, 1, 18, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0, 0, 0, 0, 0])
    const photo = new File([jpeg.slice(0, 2), note, jpeg.slice(2)], 'IMG_1.HEIC', { type: 'image/jpeg' })

    let turns = 0
    const clock = setInterval(() => turns++, 10)
    const small = await compressImage(photo, { width: 768, height: 576 })
    clearInterval(clock)

    const shown = await createImageBitmap(small)
    const view = new OffscreenCanvas(shown.width, shown.height).getContext('2d')!
    view.drawImage(shown, 0, 0)
    const colour = (y: number) => (view.getImageData(200, y, 1, 1).data[0]! > 200 ? 'red' : 'blue')
    const unreadable = await compressImage(new File(['no picture'], 'a.jpg'), { width: 1, height: 1 }).catch(() => 'refused')
    return { name: small.name, size: [shown.width, shown.height], top: colour(20), bottom: colour(550), alive: turns > 3, unreadable }
  }, await bundled('utils/form/compressImage.ts'))

  expect(result).toEqual({ name: 'IMG_1.jpg', size: [432, 576], top: 'red', bottom: 'blue', alive: true, unreadable: 'refused' })
})
