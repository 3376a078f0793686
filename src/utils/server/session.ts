import { ref, watch } from 'vue'
import { CacheKeys } from '@/config/stored'
import { LOGIN, pages } from '@/config/pages'
import { Cache, storage } from '@/utils/storage/cache'
import { toPageUrl, goBackTo, openPage, openPages, getTopPage, type OpenPage } from '@/utils/screen/pageStack'
import { createUserChangedError } from './errors'
import type { Id } from './read'

/** The sign-in token; empty when signed out. The store gives it, and follows when it is gone. */
export const token = ref('')

export const checkLogin = () => Boolean(storage.getItem('LOGIN_STATUS_TOKEN'))

/** The signed-in user's id. The store sets it, and keeps it on the phone. */
export const userId = ref<Id>()

/** Requests of the user who signed in last: they stay theirs after a sign-out. */
let requests = new AbortController()
let owner: string | undefined
watch(
  userId,
  id => {
    if (id === undefined || String(id) === owner) return
    if (owner !== undefined) requests.abort(createUserChangedError())
    requests = new AbortController()
    owner = String(id)
  },
  { flush: 'sync' },
)

/** Aborts what begins now in the user's name as soon as somebody else has signed in. Nothing for guests. */
export const getUserAbortSignal = () => (userId.value === undefined ? undefined : requests.signal)

/** A form on it holds what a user has typed whose sign-in has ended. Forms are known by their addresses. */
const isPrivate = ({ path, user, dirtyForms: dirtyForms }: OpenPage) => user !== undefined && !pages[path].isAuthScreen && [...dirtyForms].some(form => form.startsWith('/'))

/** The screen waits for somebody to sign in: its frame shows the invitation in its place. */
export const isAwaitingSignIn = (page: OpenPage) => !token.value && (pages[page.path].signIn === true || isPrivate(page))

/** Opens the sign-in screen, or leads back to the entrance that is open already, from wherever it was left. */
export function toLogin() {
  const door = openPages.value.findLast(({ path }) => pages[path].isAuthScreen)
  if (!door) return openPage(LOGIN)
  const top = getTopPage()
  // it closes on the way back, and opens again after the sign-in
  if (top && isAwaitingSignIn(top)) Cache.set(CacheKeys.BACK_URL, toPageUrl(top))
  goBackTo(door)
}

/**
 * The server does not take the token that a call went out with: it is dropped at once. A refusal that comes late,
 * after another sign-in or none, changes nothing.
 */
export function clearRejectedToken(sent: string, isBackground = false) {
  if (sent !== token.value) return
  token.value = ''
  if (!isBackground) toLogin()
}
