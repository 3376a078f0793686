import { shrink, type PictureSize } from '@/platform/shrink'
import type { ShrinkResult } from './shrink.worker'

/** A photo of 12 megapixels takes some 50 MB once decoded: they are worked on one at a time. */
let before: Promise<unknown> = Promise.resolve()

/**
 * A smaller JPEG of a picture, upright, without what the camera wrote into it (the place, say).
 * It fails when the picture cannot be read. The screen stays alive meanwhile.
 */
export async function compressImage(picture: File, size: PictureSize): Promise<File> {
  const mine = before.then(() => shrinkAside(picture, size))
  before = mine.catch(() => {})
  const blob = await mine
  return new File([blob], picture.name.replace(/(\.\w+)?$/, '.jpg'), { type: blob.type })
}

/** About a third of a picture's bytes, for a line that was too slow for it; the picture itself where that cannot be had. */
export const compressForSlowNetwork = (picture: File) => compressImage(picture, { width: Infinity, height: Infinity, scale: 0.7, quality: 0.6 }).catch(() => picture)

/** In a worker of its own, whose memory ends with it. A web view that starts none does the work itself. */
async function shrinkAside(picture: File, size: PictureSize) {
  const worker = new Worker(new URL('./shrink.worker.ts', import.meta.url), { type: 'module' })
  try {
    return await new Promise<Blob>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<ShrinkResult>) => ('blob' in data ? resolve(data.blob) : reject(new Error(data.error)))
      worker.onerror = () => resolve(shrink(picture, size))
      worker.postMessage([picture, size])
    })
  } finally {
    worker.terminate()
  }
}
