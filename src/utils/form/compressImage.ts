import { shrinkPicture, type PictureSize } from '@/platform/shrink'
import type { ShrinkResult } from './shrink.worker'

/** Images are compressed one at a time: a decoded photo of 12 megapixels takes about 50 MB. */
let previousTask: Promise<unknown> = Promise.resolve()

/** Returns a smaller, upright JPEG without metadata such as the location. Throws if the image cannot be read. */
export async function compressImage(picture: File, size: PictureSize): Promise<File> {
  const task = previousTask.then(() => shrinkInWorker(picture, size))
  previousTask = task.catch(() => {})
  const blob = await task
  return new File([blob], picture.name.replace(/(\.\w+)?$/, '.jpg'), { type: blob.type })
}

/** Reduces an image to about a third of its bytes after an upload has timed out. Returns the original if that fails. */
export const compressForSlowNetwork = (picture: File) =>
  compressImage(picture, { width: Infinity, height: Infinity, scale: 0.7, quality: 0.6 }).catch(() => picture)

/**
 * Uses a new worker for each image, so that its memory is released. Falls back to the main thread if workers are not
 * available.
 */
async function shrinkInWorker(picture: File, size: PictureSize) {
  const worker = new Worker(new URL('./shrink.worker.ts', import.meta.url), { type: 'module' })
  try {
    return await new Promise<Blob>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<ShrinkResult>) =>
        'blob' in data ? resolve(data.blob) : reject(new Error(data.error))
      worker.onerror = () => resolve(shrinkPicture(picture, size))
      worker.postMessage([picture, size])
    })
  } finally {
    worker.terminate()
  }
}
