import { ref } from 'vue'
import { CacheKeys } from '@/config/stored'
import { LOGIN, pages } from '@/config/pages'
import { Cache, storage } from '@/utils/storage/cache'
import { addressOf, backTo, openPage, openPages, topPage, type OpenPage } from '@/utils/screen/pageStack'
import { anotherUser } from './failure'

/** The sign-in token; empty when signed out. The store gives it, and follows when it is gone. */
export const token = ref('')

export const checkLogin = () => Boolean(storage.getItem('LOGIN_STATUS_TOKEN'))

/**
 * What begins in one user's name neither goes out nor leads on to anything in that of the next: the check that this gives
 * fails once somebody else has signed in.
 */
export function byOneUser() {
  const before = Cache.get(CacheKeys.UID)
  return () => {
    const now = Cache.get(CacheKeys.UID)
    if (before !== undefined && now !== undefined && String(now) !== String(before)) throw anotherUser()
  }
}

/** A form on it holds what a user has typed whose sign-in has ended. Forms are known by their addresses. */
const isPrivate = ({ path, user, filledIn }: OpenPage) => user !== undefined && !pages[path].entrance && [...filledIn].some(form => form.startsWith('/'))

/** The screen waits for somebody to sign in: its frame shows the invitation in its place. */
export const isLocked = (page: OpenPage) => !token.value && (pages[page.path].signIn === true || isPrivate(page))

/** Opens the sign-in screen, or leads back to the entrance that is open already, from wherever it was left. */
export function toLogin() {
  const door = openPages.value.findLast(({ path }) => pages[path].entrance)
  if (!door) return openPage(LOGIN)
  const top = topPage()
  // it closes on the way back, and opens again after the sign-in
  if (top && isLocked(top)) Cache.set(CacheKeys.BACK_URL, addressOf(top))
  backTo(door)
}

/**
 * The server does not take the token that a call went out with: it is dropped at once. A refusal that comes late,
 * after another sign-in or none, changes nothing.
 */
export function signInRefused(sent: string, quiet = false) {
  if (sent !== token.value) return
  token.value = ''
  if (!quiet) toLogin()
}
