export interface PictureSize {
  /** The picture fits within these pixels; its proportions stay. */
  width: number
  height: number
  /** Of what fits, from 0 to 1. */
  scale?: number
  /** From 0 to 1. */
  quality?: number
}

/** The work of `compressImage`, wherever it is done. */
export async function shrink(picture: Blob, { width, height, scale: share = 1, quality = 0.8 }: PictureSize) {
  const decoded = await createImageBitmap(picture)
  try {
    const scale = share * Math.min(1, width / decoded.width, height / decoded.height)
    const canvas = new OffscreenCanvas(Math.max(1, Math.round(decoded.width * scale)), Math.max(1, Math.round(decoded.height * scale)))
    const context = canvas.getContext('2d')!
    // JPEG knows no transparency: it would turn black
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.imageSmoothingQuality = 'high'
    context.drawImage(decoded, 0, 0, canvas.width, canvas.height)
    return await canvas.convertToBlob({ type: 'image/jpeg', quality })
  } finally {
    decoded.close()
  }
}
