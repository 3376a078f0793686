import type { SignInResult } from '@/api/account'
import { HOME, pages, type PagePath } from '@/config/pages'
import { t, translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { Cache, storage } from '@/utils/storage/cache'
import {
  toPageUrl,
  goBackTo,
  openPageUrl,
  openPages,
  getPageBeforeSignIn,
  parsePageUrl,
  closeAllAndOpen,
  switchTab,
} from '@/utils/screen/pageStack'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'
import type { Envelope } from '@/utils/server/backend'

const SURVEY_PAGE = '/pages/survey/index'

/**
 * Returns a function that signs the user in and loads their profile. If only the profile fails to load, the next
 * attempt with the same `account` skips the sign-in request, because a verification code can be used only once.
 */
export function useSignIn() {
  let previousSignIn: { account: string; result: SignInResult } | undefined
  return async function signInAndLoadProfile(
    account: string,
    signIn: () => Promise<Envelope<SignInResult | null>>,
  ): Promise<void> {
    const isRepeated = previousSignIn?.account === account
    const result = isRepeated ? previousSignIn!.result : (await signIn()).data
    if (result?.token) previousSignIn = { account, result }
    try {
      await completeSignIn(result)
      previousSignIn = undefined
    } catch (error) {
      if (!(error instanceof SignInRequiredError)) throw error
      // the server no longer accepts the token
      previousSignIn = undefined
      if (!isRepeated) throw error
      await signInAndLoadProfile(account, signIn)
    }
  }
}

/** Stores the token after a successful sign-in, and loads the user's profile. */
export async function completeSignIn(result: SignInResult | null, loginType?: string) {
  if (!result?.token) throw new RefusedError(t('login.loginFailed'))
  const store = useAppStore()
  store.LOGIN({ token: result.token, loginType })
  store.SETUID(result.uid)
  await store.USERINFO()
}

const isAuthPage = ({ path }: { path: PagePath }) => pages[path].isAuthScreen === true

/** Whether the user has not completed the survey for new users. It does not exist in Chinese. */
const isSurveyDue = () => useAppStore().userInfo.isComplete !== true && !translator.locale.startsWith('zh')

/**
 * After signing in, returns to a form with unsaved input, otherwise to the page that required the sign-in, otherwise
 * opens the survey or Home. Does nothing if the user has already left the sign-in pages.
 */
export function redirectAfterSignIn() {
  if (!openPages.value.some(isAuthPage)) return
  for (const page of openPages.value) if (isAuthPage(page)) page.isClosing = true
  const pageBeforeSignIn = getPageBeforeSignIn()
  const storedUrl = Cache.get('login_back_url')
  Cache.clear('login_back_url')
  if (pageBeforeSignIn?.dirtyForms.size) return goBackTo(pageBeforeSignIn)
  const targetPage = storedUrl ? parsePageUrl(storedUrl) : pageBeforeSignIn
  if (targetPage && targetPage.path !== HOME && !isAuthPage(targetPage))
    return targetPage === pageBeforeSignIn ? goBackTo(pageBeforeSignIn) : openPageUrl(toPageUrl(targetPage), 'restart')
  if (!isSurveyDue()) return switchTab(HOME)
  // prevents Home from reminding the user of the survey within the next 24 hours
  storage.setItem(`survey_remind_${useAppStore().uid}`, Date.now())
  closeAllAndOpen(SURVEY_PAGE)
}
