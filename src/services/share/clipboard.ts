import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { showToast } from '@/utils/screen/dialogs'
import type { ShareData } from './shareData'

const joinLines = ({ title, content, url }: ShareData) => [title, content, url].join('\n')

export const joinParagraphs = (...texts: string[]) => texts.join('\n\n')

async function copy(data: ShareData) {
  try {
    await copyText(joinLines(data))
    showToast({ text: t('sharecommon.copied'), icon: 'success' })
    return true
  } catch (error) {
    console.warn('[ShareComponent] The clipboard refused:', error)
    showToast(t('sharecommon.copyFailed'))
    return false
  }
}

/** Copies title, text and link. Returns false if there is no link or copying has failed. */
export async function copyLink(data: ShareData) {
  if (data.url) return copy(data)
  showToast(t('sharecommon.noLink'))
  return false
}

/** Copies title, text and link after another way to share has failed, so that the user can paste them. */
export const fallbackToCopy = async (data: ShareData) => void (await copy(data))
