import { uploadUserImage, type UserImage } from '@/api/pictures'
import { t } from '@/locale/translator'
import { compressImage } from '@/utils/form/compressImage'
import { choosePictures } from '@/utils/form/uploads'
import { coverWhile, showFailure } from '@/utils/screen/dialogs'
import type { Envelope } from '@/utils/server/backend'

/** Lets the user choose one picture and uploads it; `done` hears of a success only. */
export async function uploadImageOne(place: UserImage, done: (reply: Envelope<{ url: string; localPath: string }>) => void) {
  const [picked] = await choosePictures(1)
  if (!picked) return
  try {
    const picture = await compressImage(picked, { width: 1600, height: 1600 }).catch(() => picked)
    const reply = await coverWhile(uploadUserImage(place, picture), t('commons.uploading'))
    done({ ...reply, data: { ...reply.data, localPath: URL.createObjectURL(picture) } })
  } catch (failure) {
    showFailure(failure)
  }
}
