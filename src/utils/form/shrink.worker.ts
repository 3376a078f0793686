import { shrink, type PictureSize } from '@/platform/shrink'

export type Result = { blob: Blob } | { fault: string }

addEventListener('message', ({ data: [picture, size] }: MessageEvent<[Blob, PictureSize]>) => {
  const answer = (result: Result) => postMessage(result)
  shrink(picture, size).then(
    blob => answer({ blob }),
    error => answer({ fault: String(error) }),
  )
})
