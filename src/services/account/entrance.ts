import type { SignInResult } from '@/api/account'
import { HOME, pages, type PagePath } from '@/config/pages'
import { t, translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { Cache } from '@/utils/storage/cache'
import { addressOf, goBack, openAddress, openPages, pageBeforeEntrance, parseAddress, restartAt } from '@/utils/screen/pageStack'
import type { Envelope } from '@/utils/server/request'

/**
 * Signs the user in and loads their record. When only the record fails to come, the next try with the same
 * words asks for it alone: the code that was typed is used up, and the account exists.
 */
export function useEntrance() {
  let signedIn: { as: string; result: SignInResult } | undefined
  return async (as: string, signIn: () => Promise<Envelope<SignInResult | null>>) => {
    const result = signedIn?.as === as ? signedIn.result : (await signIn()).data
    if (result?.token) signedIn = { as, result }
    await takeUser(result)
    signedIn = undefined
  }
}

export async function takeUser(result: SignInResult | null, loginType?: string) {
  if (!result?.token) throw t('login.loginFailed')
  const store = useAppStore()
  store.LOGIN({ token: result.token, loginType })
  store.SETUID(result.uid)
  await store.USERINFO()
}

const isEntrance = ({ path }: { path: PagePath }) => pages[path].entrance === true

/**
 * Where the signed-in user goes: to the survey once, else to the page that a screen remembered for them,
 * else back to the page that they came from. It begins anew, unless it is a form that they have filled in.
 * Who has left the door meanwhile stays where they are.
 */
export function enterApp() {
  if (!openPages.value.some(isEntrance)) return
  const before = pageBeforeEntrance()
  const remembered = Cache.get('login_back_url')
  const wanted = remembered ?? (before && addressOf(before))
  Cache.clear('login_back_url')
  if (useAppStore().userInfo.isComplete !== true && !translator.locale.startsWith('zh')) return restartAt('/pages/survey/index')
  if (!remembered && before?.isFilledIn) return goBack(openPages.value.length - 1 - openPages.value.indexOf(before))
  const target = wanted && parseAddress(wanted)
  if (!target || isEntrance(target) || !openAddress(wanted, 'restart')) restartAt(HOME)
}
