import { t } from '@/locale/translator'
import { coverWhile, showFailure } from '@/utils/screen/dialogs'
import { record, text } from '@/utils/server/read'
import { request, type Envelope } from '@/utils/server/request'
import { compressImage } from './compressImage'
import { choosePictures } from './uploads'

/** Lets the user choose one picture and uploads it; `done` hears of a success only. */
export async function uploadImageOne(
  { url, name, ...fields }: { url: string; name: string; model: string; pid: number },
  done: (reply: Envelope<{ url: string; localPath: string }>) => void,
) {
  const [picked] = await choosePictures(1)
  if (!picked) return
  try {
    const picture = await compressImage(picked, { width: 1600, height: 1600 }).catch(() => picked)
    const reply = await coverWhile(request.uploadFile(url, picture, fields, { read: record({ url: text }), fileField: name }), t('commons.uploading'))
    done({ ...reply, data: { ...reply.data, localPath: URL.createObjectURL(picture) } })
  } catch (failure) {
    showFailure(failure)
  }
}
