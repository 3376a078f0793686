export interface PictureSize {
  /** Maximum size in pixels; the aspect ratio is kept. */
  width: number
  height: number
  /** Additional scale factor, from 0 to 1. */
  scale?: number
  /** From 0 to 1. */
  quality?: number
}

/**
 * Converts a picture to a JPEG of at most the given size. For photos, use `compressImage`, which runs this in a worker.
 */
export async function shrinkPicture(
  picture: Blob,
  { width, height, scale: extraScale = 1, quality = 0.8 }: PictureSize,
) {
  const decoded = await createImageBitmap(picture)
  try {
    const scale = extraScale * Math.min(1, width / decoded.width, height / decoded.height)
    const canvas = new OffscreenCanvas(
      Math.max(1, Math.round(decoded.width * scale)),
      Math.max(1, Math.round(decoded.height * scale)),
    )
    const context = canvas.getContext('2d')!
    // JPEG has no transparency: transparent areas would become black
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.imageSmoothingQuality = 'high'
    context.drawImage(decoded, 0, 0, canvas.width, canvas.height)
    return await canvas.convertToBlob({ type: 'image/jpeg', quality })
  } finally {
    decoded.close()
  }
}
