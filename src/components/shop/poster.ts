import { ref } from 'vue'
import { t } from '@/locale/translator'
import { savePicture } from '@/platform/album'
import { isPermissionDenied } from '@/platform/images'
import { useSubmit } from '@/utils/form/submit'
import { useLoad } from '@/utils/load/load'
import { showToast } from '@/utils/screen/dialogs'
import { RefusedError } from '@/utils/server/errors'

export type DrawnPoster = ReturnType<typeof usePoster>

/** State of a poster for `PosterPicture`, generated on demand; `draw` returns a local URL. */
export function usePoster(draw: (signal: AbortSignal) => Promise<string>) {
  const failed = ref(false)
  const poster = useLoad(
    async signal => {
      failed.value = false
      try {
        return { data: await draw(signal) }
      } catch (error) {
        console.warn('[Poster]', error)
        failed.value = true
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
  return { poster, failed, busy, save }
}
