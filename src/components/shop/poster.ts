import { ref } from 'vue'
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
  const hasFailed = ref(false)
  const poster = useLoad(
    async signal => {
      hasFailed.value = false
      try {
        return { data: await draw(signal) }
      } catch (error) {
        console.warn('[Poster]', error)
        hasFailed.value = true
        throw error
      }
    },
    { immediate: false },
  )
  const { busy, submit: save } = useSubmit(async () => {
    await savePicture(await (await fetch(poster.data!)).blob(), 'tesmira-poster.jpg').catch(error => {
      console.warn('[Poster] Not saved:', error)
      throw new RefusedError(t(isPermissionDenied(error) ? 'errors.permissionDenied' : 'sharecommon.saveFailed'))
    })
    showToast({ text: t('goodsDetails.posterSaved'), icon: 'success' })
  })
  return { poster, hasFailed, busy, save }
}
