import { defineStore } from 'pinia'
import { computed, nextTick, ref, watch } from 'vue'
import { getUserInfo, userSchema, type UserRecord } from '@/api/user'
import { CacheKeys } from '@/config/stored'
import { getSystemInfo } from '@/platform/system'
import { closePagesOfUser, type OpenPage } from '@/utils/screen/pageStack'
import { Cache, storage } from '@/utils/storage/cache'
import { clearAiTravelTokens, clearUserData } from '@/utils/storage/personal'
import { deleteUserInput } from '@/utils/storage/userInput'
import { token, userId } from '@/utils/server/session'

/** The signed-in user, and a few values that all screens need. */
export const useAppStore = defineStore('app', () => {
  token.value = storage.getItem('LOGIN_STATUS_TOKEN') || ''
  userId.value = Cache.get(CacheKeys.UID)
  const storedUser = ref(userSchema(Cache.get(CacheKeys.USER_INFO)))
  /** The URL of the support web page. */
  const chatUrl = ref('')

  const isLogin = computed(() => token.value !== '')
  const userInfo = computed<UserRecord>(() => storedUser.value ?? {})

  /**
   * Counts the requests for the user's data and the local changes to it, so that a late response does not overwrite
   * newer data.
   */
  let lastRevision = 0
  let savedRevision = 0

  /** Stores the token of the signed-in user. */
  function LOGIN(login: { token: string; loginType?: string }) {
    token.value = login.token
    storage.setItem('LOGIN_STATUS_TOKEN', login.token)
  }

  /** Stores who is signed in. If it is another user than before, deletes the previous user's data. */
  function SETUID(id: number | string) {
    const previousId = userId.value ?? Cache.get('lastUid')
    userId.value = id
    Cache.set(CacheKeys.UID, id)
    // what was entered without signing in: open forms save it again for this user
    deleteUserInput('')
    if (previousId === undefined || String(previousId) === String(id)) return
    storedUser.value = undefined
    Cache.clear(CacheKeys.USER_INFO)
    clearAiTravelTokens()
    closePagesOfUser(String(previousId))
    // wait until the pages have closed, because they may still save something
    void nextTick(clearUserData)
  }

  function saveUser(record: UserRecord, revision: number) {
    savedRevision = revision
    storedUser.value = record
    Cache.set(CacheKeys.USER_INFO, record)
  }

  /** Replaces the user's data on this phone. Does not send it to the server. */
  const UPDATE_USERINFO = (record: UserRecord) => saveUser(record, ++lastRevision)

  /**
   * Ends the session on this phone. The user's other data stays, in case they sign in again; `signOut` deletes it too.
   */
  function LOGOUT() {
    if (userId.value !== undefined) Cache.set('lastUid', userId.value)
    token.value = ''
    userId.value = undefined
    storedUser.value = undefined
    storage.removeItem('LOGIN_STATUS_TOKEN')
    Cache.clear(CacheKeys.UID)
    Cache.clear(CacheKeys.USER_INFO)
    clearAiTravelTokens()
  }
  // other modules clear the token when the server has rejected it
  watch(token, now => now || LOGOUT(), { flush: 'sync' })

  /**
   * Changes one field of the user's data on this phone: `amount1` is its name, `amount2` the value. Does nothing while
   * there is no data, because a single field would then count as the whole record.
   */
  function changInfo<K extends keyof UserRecord>({ amount1, amount2 }: { amount1: K; amount2: UserRecord[K] }) {
    if (storedUser.value) UPDATE_USERINFO({ ...storedUser.value, [amount1]: amount2 })
  }

  function SET_CHATURL(url: string) {
    chatUrl.value = url
  }

  /** Loads the user's data from the server. Ignores the response if somebody else has signed in meanwhile. */
  async function USERINFO() {
    const tokenAtStart = token.value
    const revision = ++lastRevision
    const { data } = await getUserInfo()
    if (token.value === tokenAtStart && revision > savedRevision) saveUser(data, revision)
  }

  return {
    token: computed(() => token.value),
    isLogin,
    userInfo,
    uid: computed(() => userId.value),
    chatUrl,
    systemPlatform: computed(() => getSystemInfo().platform),
    LOGIN,
    SETUID,
    UPDATE_USERINFO,
    LOGOUT,
    changInfo,
    SET_CHATURL,
    USERINFO,
  }
})

/** Whether this user is signed in now. */
export const isCurrentUser = (uid?: string) => uid === String(useAppStore().uid)

/** Whether the user whose data the page shows is still signed in. Nobody else must see the results of its requests. */
export const isPageOfCurrentUser = ({ user }: OpenPage) => isCurrentUser(user)
