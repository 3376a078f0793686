import type { SignInResult } from '@/api/account'
import { HOME, pages, type PagePath } from '@/config/pages'
import { t, translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { Cache, storage } from '@/utils/storage/cache'
import { toPageUrl, goBackTo, openPageUrl, openPages, getPageBeforeSignIn, parsePageUrl, closeAllAndOpen, switchTab } from '@/utils/screen/pageStack'
import { RefusedError } from '@/utils/server/errors'
import type { Envelope } from '@/utils/server/backend'

const SURVEY_PAGE = '/pages/survey/index'

/**
 * Signs the user in and loads their profile. If only loading the profile fails, the next attempt with the same `as`
 * skips the sign-in request, because the verification code has already been used.
 */
export function useSignIn() {
  let signedIn: { as: string; result: SignInResult } | undefined
  return async (as: string, signIn: () => Promise<Envelope<SignInResult | null>>) => {
    const result = signedIn?.as === as ? signedIn.result : (await signIn()).data
    if (result?.token) signedIn = { as, result }
    await completeSignIn(result)
    signedIn = undefined
  }
}

export async function completeSignIn(result: SignInResult | null, loginType?: string) {
  if (!result?.token) throw new RefusedError(t('login.loginFailed'))
  const store = useAppStore()
  store.LOGIN({ token: result.token, loginType })
  store.SETUID(result.uid)
  await store.USERINFO()
}

const isAuthPage = ({ path }: { path: PagePath }) => pages[path].isAuthScreen === true

/** New users are shown a survey, which does not exist in Chinese. */
const isSurveyDue = () => useAppStore().userInfo.isComplete !== true && !translator.locale.startsWith('zh')

/**
 * After signing in, returns to a form with unsaved input, otherwise to the page that required the sign-in, otherwise
 * opens the survey or Home. Does nothing if the user has already left the sign-in pages.
 */
export function redirectAfterSignIn() {
  if (!openPages.value.some(isAuthPage)) return
  for (const page of openPages.value) if (isAuthPage(page)) page.isClosing = true
  const before = getPageBeforeSignIn()
  const remembered = Cache.get('login_back_url')
  Cache.clear('login_back_url')
  if (before?.dirtyForms.size) return goBackTo(before)
  const wanted = remembered ? parsePageUrl(remembered) : before
  if (wanted && wanted.path !== HOME && !isAuthPage(wanted)) return wanted === before ? goBackTo(before) : openPageUrl(toPageUrl(wanted), 'restart')
  if (!isSurveyDue()) return switchTab(HOME)
  // prevents Home from showing the survey again on the same day
  storage.setItem(`survey_remind_${useAppStore().uid}`, Date.now())
  closeAllAndOpen(SURVEY_PAGE)
}
