import type { Ref } from 'vue'
import type { Id } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { UnconfirmedError, isAborted } from '@/utils/server/errors'
import type { Envelope } from '@/utils/server/backend'
import type { SendPicture, Uploads } from '@/utils/form/uploads'

/**
 * Sends a form whose photos follow it. The server makes the record once, however often the form is sent:
 * after that only the photos that are still missing go up.
 * @param photosOf sends one photo to the record.
 * @param id the record's, once it is made: a field of the form, so that it comes back with it.
 */
export function useSendWithPhotos(photos: Uploads, photosOf: (id: Id) => SendPicture, id: Ref<Id | undefined>) {
  async function send(create: () => Promise<Envelope<Id | null>>) {
    if (id.value === undefined) {
      const { data } = await create()
      if (data === null) throw new Error(t('restaurantAdd.getRidFail'))
      id.value = data
    }
    await photos.sendAll(photosOf(id.value)).catch(failure => {
      throw isAborted(failure) || failure instanceof UnconfirmedError ? failure : new Error(t('restaurantAdd.uploadFail'))
    })
  }
  return (create: () => Promise<Envelope<Id | null>>) => photos.keepUntilDone(send(create))
}
