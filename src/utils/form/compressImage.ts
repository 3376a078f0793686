export interface PictureSize {
  /** The picture fits within these pixels; its proportions stay. */
  width: number
  height: number
  /** From 0 to 1. */
  quality?: number
}

/** A photo of 12 megapixels takes some 50 MB once decoded: they are worked on one at a time. */
let before: Promise<unknown> = Promise.resolve()

/**
 * A smaller JPEG of a picture, upright, without what the camera wrote into it (the place, say).
 * It fails when the picture cannot be read. Decoding and encoding run beside the screen.
 */
export function compressImage(picture: File, size: PictureSize): Promise<File> {
  const mine = before.then(() => compress(picture, size))
  before = mine.catch(() => {})
  return mine
}

async function compress(picture: File, { width, height, quality = 0.8 }: PictureSize) {
  const decoded = await createImageBitmap(picture)
  try {
    const scale = Math.min(1, width / decoded.width, height / decoded.height)
    const canvas = new OffscreenCanvas(Math.max(1, Math.round(decoded.width * scale)), Math.max(1, Math.round(decoded.height * scale)))
    const context = canvas.getContext('2d')!
    // JPEG knows no transparency: it would turn black
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.imageSmoothingQuality = 'high'
    context.drawImage(decoded, 0, 0, canvas.width, canvas.height)
    const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality })
    return new File([blob], picture.name.replace(/(\.\w+)?$/, '.jpg'), { type: blob.type })
  } finally {
    decoded.close()
  }
}
