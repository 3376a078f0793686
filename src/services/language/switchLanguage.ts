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

let latestSwitch: AbortController | undefined

/**
 * Switches the app's language. A newer call aborts this one. In the settings, also saves the language of a signed-in
 * user on the server, then closes all pages and opens Home. If saving fails, the app keeps the new language and stays
 * on the page.
 */
export async function switchLanguage({ value }: LanguageOption, { inSettings = false } = {}) {
  latestSwitch?.abort()
  const { signal } = (latestSwitch = new AbortController())
  const previousPage = getTopPage()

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
  if (!inSettings || signal.aborted || getTopPage()?.id !== previousPage?.id) return
  closeAllAndOpen(HOME)
  window.dispatchEvent(new Event('languageChange'))
}
