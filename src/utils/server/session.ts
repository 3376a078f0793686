import { ref, watch } from 'vue'
import { CacheKeys } from '@/config/stored'
import { LOGIN, pages } from '@/config/pages'
import { Cache } from '@/utils/storage/cache'
import { toPageUrl, goBackTo, openPage, openPages, getTopPage, type OpenPage } from '@/utils/screen/pageStack'
import { createUserChangedError } from './errors'
import type { Id } from './read'

/** The sign-in token; empty when signed out. Set by the store, which also reacts when it is cleared. */
export const token = ref('')

/** Whether somebody is signed in. */
export const checkLogin = () => token.value !== ''

/** The signed-in user's id; undefined when signed out. Set by the store, which also saves it. */
export const userId = ref<Id>()

/** Aborts the requests of the last user when another one signs in, but not when they sign out. */
let requestController = new AbortController()
let lastUserId: string | undefined
watch(
  userId,
  id => {
    if (id === undefined || String(id) === lastUserId) return
    if (lastUserId !== undefined) requestController.abort(createUserChangedError())
    requestController = new AbortController()
    lastUserId = String(id)
  },
  { flush: 'sync' },
)

/** Returns a signal that aborts when another user signs in; `undefined` for guests. */
export const getUserAbortSignal = () => (userId.value === undefined ? undefined : requestController.signal)

/** Whether a page that a signed-in user has opened has unsent input. */
const hasPrivateInput = ({ path, user, dirtyForms }: OpenPage) =>
  user !== undefined && !pages[path].isAuthScreen && dirtyForms.size > 0

/** Whether the page shows an invitation to sign in instead of its content. */
export const isAwaitingSignIn = (page: OpenPage) =>
  !token.value && (pages[page.path].signIn === true || hasPrivateInput(page))

/** Opens the sign-in screen, or goes back to the one that is already open. */
export function toLogin() {
  const signInPage = openPages.value.findLast(({ path }) => pages[path].isAuthScreen)
  if (!signInPage) return openPage(LOGIN)
  const top = getTopPage()
  // `goBackTo` closes the top page: stores its URL, so that it opens again after the sign-in
  if (top && isAwaitingSignIn(top)) Cache.set(CacheKeys.BACK_URL, toPageUrl(top))
  goBackTo(signInPage)
}

/** The last rejected token, if only background requests have been rejected, which do not open the sign-in screen. */
let silentlyRejectedToken: string | undefined

/**
 * Clears a token that the server rejected, which signs the user out, and opens the sign-in screen unless the request
 * was sent in the background. Does nothing if the token has changed since the request was sent.
 */
export function clearRejectedToken(sentToken: string, isBackground = false) {
  const isCurrent = sentToken === token.value
  // a background request may have been rejected first
  if (!isCurrent && (token.value || sentToken !== silentlyRejectedToken)) return
  token.value = ''
  if (isBackground) silentlyRejectedToken = sentToken
  else {
    silentlyRejectedToken = undefined
    toLogin()
  }
}
