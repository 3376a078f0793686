import { updateUserLanguage } from '@/api/user'
import { HOME, isTab } from '@/config/pages'
import type { LanguageOption } from '@/locale/language'
import { t } from '@/locale/translator'
import { CacheManager, storage } from '@/utils/storage/cache'
import { hideLoading, showLoading, showToast } from '@/utils/screen/dialogs'
import { wasGivenUp } from '@/utils/server/failure'
import { restartAt, topPage } from '@/utils/screen/pageStack'
import { checkLogin } from '@/utils/server/session'
import { applyLanguage } from './uiLanguage'

let latest: AbortController | undefined

/**
 * The user's choice of another language; the app starts anew at Home in it. The newest choice wins.
 * The server is told where `tellServer` asks for it and somebody is signed in: a refusal keeps the language and the screen.
 */
export async function switchLanguage({ value }: LanguageOption, { tellServer = false } = {}) {
  latest?.abort()
  const { signal } = (latest = new AbortController())
  const from = topPage()

  showLoading(t('commons.switchingLanguage'))
  try {
    await applyLanguage(value)
  } catch (error) {
    console.error(t('commons.languageSwitchFailed'), error)
    if (!signal.aborted) showToast(t('commons.languageSwitchFailed'))
    return
  } finally {
    hideLoading()
  }
  if (signal.aborted) return
  storage.setItem('locale', value)
  // lists of countries and cities are in the old language
  CacheManager.clearAll()

  if (tellServer && checkLogin()) {
    try {
      await updateUserLanguage(value, signal)
    } catch (failure) {
      if (!wasGivenUp(failure)) showToast({ text: t('settings.languageSyncFailed'), icon: 'fail' })
      return
    }
    showToast({ text: t('settings.languageSwitched'), icon: 'success' })
    await new Promise(resolve => setTimeout(resolve, 500))
  } else {
    showToast(t('commons.languageSwitched'))
  }

  const top = topPage()
  const wentOn = top && top.id !== from?.id && !isTab(top.path)
  if (signal.aborted || wentOn) return
  restartAt(HOME)
  window.dispatchEvent(new Event('languageChange'))
}
