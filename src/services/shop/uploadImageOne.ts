import { uploadUserImage, type ImageUploadTarget } from '@/api/pictures'
import { t } from '@/locale/translator'
import { compressImage } from '@/utils/form/compressImage'
import { choosePictures } from '@/utils/form/uploads'
import { showLoadingWhile, showError } from '@/utils/screen/dialogs'
import type { Envelope } from '@/utils/server/backend'

/** Lets the user select a picture and uploads it. Shows errors itself; `onSuccess` is not called then. */
export async function uploadImageOne(target: ImageUploadTarget, onSuccess: (reply: Envelope<{ url: string; localPath: string }>) => void) {
  const [picked] = await choosePictures(1)
  if (!picked) return
  try {
    const picture = await compressImage(picked, { width: 1600, height: 1600 }).catch(() => picked)
    const reply = await showLoadingWhile(uploadUserImage(target, picture), t('commons.uploading'))
    onSuccess({ ...reply, data: { ...reply.data, localPath: URL.createObjectURL(picture) } })
  } catch (error) {
    showError(error)
  }
}
