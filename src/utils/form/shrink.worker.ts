import { shrink, type PictureSize } from '@/platform/shrink'

export type ShrinkResult = { blob: Blob } | { error: string }

addEventListener('message', ({ data: [picture, size] }: MessageEvent<[Blob, PictureSize]>) => {
  const answer = (result: ShrinkResult) => postMessage(result)
  shrink(picture, size).then(
    blob => answer({ blob }),
    error => answer({ error: String(error) }),
  )
})
