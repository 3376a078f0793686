import { updateUserLanguage } from '@/api/user'
import { HOME } from '@/config/pages'
import type { LanguageOption } from '@/locale/language'
import { t } from '@/locale/translator'
import { CacheManager, storage } from '@/utils/storage/cache'
import { showLoadingWhile, showToast } from '@/utils/screen/dialogs'
import { isAborted } from '@/utils/server/errors'
import { closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { wait } from '@/utils/screen/wait'
import { checkLogin } from '@/utils/server/session'
import { applyLanguage } from './uiLanguage'

let latest: AbortController | undefined

/**
 * Switches the language. A newer call aborts this one. In the settings, the language is also saved on the server for
 * signed-in users; after that, all pages are closed and Home opens. If saving fails, the new language and the page stay.
 */
export async function switchLanguage({ value }: LanguageOption, { inSettings = false } = {}) {
  latest?.abort()
  const { signal } = (latest = new AbortController())
  const from = getTopPage()

  try {
    await showLoadingWhile(applyLanguage(value), t('commons.switchingLanguage'))
  } catch (error) {
    console.error(t('commons.languageSwitchFailed'), error)
    if (!signal.aborted) showToast(t('commons.languageSwitchFailed'))
    return
  }
  if (signal.aborted) return
  storage.setItem('locale', value)
  // cached country and city lists are in the old language
  CacheManager.clearAll()

  if (inSettings && checkLogin()) {
    try {
      await updateUserLanguage(value, signal)
    } catch (error) {
      if (!isAborted(error)) showToast({ text: t('settings.languageSyncFailed'), icon: 'fail' })
      return
    }
    showToast({ text: t('settings.languageSwitched'), icon: 'success' })
    await wait(500)
  } else {
    showToast(t('commons.languageSwitched'))
  }

  // the user may have opened another page meanwhile
  if (!inSettings || signal.aborted || getTopPage()?.id !== from?.id) return
  closeAllAndOpen(HOME)
  window.dispatchEvent(new Event('languageChange'))
}
