import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { showToast } from '@/utils/screen/dialogs'
import type { ShareData } from './shareData'

const lines = ({ title, content, url }: ShareData) => [title, content, url].join('\n')

/** For people who paste it themselves: title, text and link in paragraphs. */
export const joinParagraphs = (...texts: string[]) => texts.join('\n\n')

async function copy(data: ShareData) {
  try {
    await copyText(lines(data))
    showToast({ text: t('sharecommon.copied'), icon: 'success' })
    return true
  } catch (error) {
    console.warn('[ShareComponent] The clipboard refused:', error)
    showToast(t('sharecommon.copyFailed'))
    return false
  }
}

/** Whether there was a link and it is in the clipboard now. */
export async function copyLink(data: ShareData) {
  if (data.url) return copy(data)
  showToast(t('sharecommon.noLink'))
  return false
}

/** When another app cannot be reached, the user can still paste the share there. */
export const fallbackToCopy = async (data: ShareData) => void (await copy(data))
