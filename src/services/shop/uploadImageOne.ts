import { uploadSelectedImage, type ImageUploadTarget } from '@/api/pictures'
import { t } from '@/locale/translator'
import { compressImage } from '@/utils/form/compressImage'
import { choosePictures } from '@/utils/form/uploads'
import { showLoadingWhile, showError } from '@/utils/screen/dialogs'
import type { Envelope } from '@/utils/server/backend'

/** Uploads one picture, by default one that the user selects. Shows errors itself, without calling `onSuccess`. */
export async function uploadImageOne(
  target: ImageUploadTarget,
  onSuccess: (reply: Envelope<{ url: string; localPath: string }>) => void,
  selected?: File,
) {
  const [original] = selected ? [selected] : await choosePictures(1)
  if (!original) return
  try {
    const picture = await compressImage(original, { width: 1600, height: 1600 }).catch(() => original)
    const response = await showLoadingWhile(uploadSelectedImage(target, picture), t('commons.uploading'))
    onSuccess({ ...response, data: { ...response.data, localPath: URL.createObjectURL(picture) } })
  } catch (error) {
    showError(error)
  }
}
