import type { Ref } from 'vue'
import type { Id } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { UnconfirmedError, isAborted } from '@/utils/server/errors'
import type { Envelope } from '@/utils/server/backend'
import type { SendPicture, Uploads } from '@/utils/form/uploads'

/**
 * Submits a form, then uploads its photos. If an upload fails, submitting again uploads only the missing photos and does
 * not create a second record.
 * @param photosOf returns the upload function for a record.
 * @param id the id of the created record. Keep it in the form, so that it is restored together with the input.
 */
export function useSendWithPhotos(photos: Uploads, photosOf: (id: Id) => SendPicture, id: Ref<Id | undefined>) {
  async function send(create: () => Promise<Envelope<Id | null>>) {
    if (id.value === undefined) {
      const { data } = await create()
      if (data === null) throw new Error(t('restaurantAdd.getRidFail'))
      id.value = data
    }
    await photos.sendAll(photosOf(id.value)).catch(error => {
      throw isAborted(error) || error instanceof UnconfirmedError ? error : new Error(t('restaurantAdd.uploadFail'))
    })
  }
  return (create: () => Promise<Envelope<Id | null>>) => photos.keepUntilDone(send(create))
}
