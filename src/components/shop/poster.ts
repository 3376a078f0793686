import { t } from '@/locale/translator'
import { savePicture } from '@/platform/album'
import { isPermissionDenied } from '@/platform/images'
import { useSubmit } from '@/utils/form/submit'
import { useLoad } from '@/utils/load/load'
import { showToast } from '@/utils/screen/dialogs'
import { RefusedError } from '@/utils/server/errors'

export type PosterState = ReturnType<typeof usePoster>

/**
 * Generates a poster for `PosterPicture`. Call `poster.refetch` to start, and `save` to save the poster to the photo
 * album. `draw` must return the URL of the finished picture.
 */
export function usePoster(draw: (signal: AbortSignal) => Promise<string>) {
  const poster = useLoad(async signal => ({ data: await draw(signal) }), { immediate: false })
  const { busy, submit: save } = useSubmit(async () => {
    await savePicture(await (await fetch(poster.data!)).blob(), 'tesmira-poster.jpg').catch(error => {
      console.warn('[Poster] Not saved:', error)
      throw new RefusedError(t(isPermissionDenied(error) ? 'errors.permissionDenied' : 'sharecommon.saveFailed'))
    })
    showToast({ text: t('goodsDetails.posterSaved'), icon: 'success' })
  })
  return { poster, busy, save }
}
