import { shrinkPicture, type PictureSize } from '@/platform/shrink'

export type ShrinkResult = { blob: Blob } | { error: string }

addEventListener('message', ({ data: [picture, size] }: MessageEvent<[Blob, PictureSize]>) => {
  const postResult = (result: ShrinkResult) => postMessage(result)
  shrinkPicture(picture, size).then(
    blob => postResult({ blob }),
    error => postResult({ error: String(error) }),
  )
})
