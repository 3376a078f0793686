import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { showToast } from './dialogs'

/** Copies a text and tells the user whether that went well. */
export const copyAndSay = (text: string, said = t('commons.copySuccess')) =>
  copyText(text).then(
    () => showToast({ text: said, icon: 'success' }),
    failure => {
      console.warn('[Clipboard] Not copied:', failure)
      showToast({ text: t('commons.copyFailed'), icon: 'fail' })
    },
  )
