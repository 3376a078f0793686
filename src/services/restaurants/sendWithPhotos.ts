import type { Ref } from 'vue'
import type { Id } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { UnconfirmedError, isAborted } from '@/utils/server/errors'
import type { Envelope } from '@/utils/server/backend'
import type { SendPicture, Uploads } from '@/utils/form/uploads'

/**
 * Creates a record, such as a restaurant, then uploads its photos. If an upload fails, the next submission uploads only
 * the missing photos and does not create a second record.
 * @param getPhotoUpload returns the function that uploads photos of the record with this id.
 * @param recordId the id of the created record. It must be part of the form, to be restored together with what the user
 * has entered.
 */
export function useSendWithPhotos(
  photos: Uploads,
  getPhotoUpload: (id: Id) => SendPicture,
  recordId: Ref<Id | undefined>,
) {
  /** `onCreated` is called before the photos are uploaded, also if an earlier submission has created the record. */
  async function send(create: () => Promise<Envelope<Id | null>>, onCreated?: () => void) {
    if (recordId.value === undefined) {
      const { data } = await create()
      if (data === null) throw new Error(t('restaurantAdd.getRidFail'))
      recordId.value = data
    }
    onCreated?.()
    await photos.sendAll(getPhotoUpload(recordId.value)).catch(error => {
      throw isAborted(error) || error instanceof UnconfirmedError ? error : new Error(t('restaurantAdd.uploadFail'))
    })
  }
  return (...args: Parameters<typeof send>) => photos.keepUntilDone(send(...args))
}
