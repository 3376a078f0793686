import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { showToast } from './dialogs'

/** Copies a text and shows whether that succeeded. */
export const copyWithToast = (text: string, successText = t('commons.copySuccess')) =>
  copyText(text).then(
    () => showToast({ text: successText, icon: 'success' }),
    error => {
      console.warn('[Clipboard] Not copied:', error)
      showToast({ text: t('commons.copyFailed'), icon: 'fail' })
    },
  )
