import { defineStore } from 'pinia'
import { computed, nextTick, ref, watch } from 'vue'
import { getUserInfo, userRecord, type UserRecord } from '@/api/user'
import { CacheKeys } from '@/config/stored'
import { getSystemInfo } from '@/platform/system'
import { closePagesOfUser, type OpenPage } from '@/utils/screen/pageStack'
import { Cache, storage } from '@/utils/storage/cache'
import { clearTokens, clearUserData } from '@/utils/storage/personal'
import { deleteUserInput } from '@/utils/storage/userInput'
import { token, userId } from '@/utils/server/session'

/** The signed-in user and a few values shared by all screens. Screens change them only through these actions. */
export const useAppStore = defineStore('app', () => {
  token.value = storage.getItem('LOGIN_STATUS_TOKEN') || ''
  userId.value = Cache.get(CacheKeys.UID)
  const user = ref(userRecord(Cache.get(CacheKeys.USER_INFO)))
  const chatUrl = ref('')

  const isLogin = computed(() => token.value !== '')
  const userInfo = computed<UserRecord>(() => user.value ?? {})

  /** Counts requests for the user record and changes to it, so that a late response does not overwrite a newer record. */
  let lastStep = 0
  let savedStep = 0

  function LOGIN(login: { token: string; loginType?: string }) {
    token.value = login.token
    storage.setItem('LOGIN_STATUS_TOKEN', login.token)
  }

  function SETUID(id: number | string) {
    const previousId = userId.value ?? Cache.get('lastUid')
    userId.value = id
    Cache.set(CacheKeys.UID, id)
    // open forms save a guest's input again, under this user
    deleteUserInput('')
    if (previousId === undefined || String(previousId) === String(id)) return
    user.value = undefined
    Cache.clear(CacheKeys.USER_INFO)
    clearTokens()
    closePagesOfUser(String(previousId))
    // after the pages have closed
    void nextTick(clearUserData)
  }

  function saveUser(record: UserRecord, step: number) {
    savedStep = step
    user.value = record
    Cache.set(CacheKeys.USER_INFO, record)
  }

  const UPDATE_USERINFO = (record: UserRecord) => saveUser(record, ++lastStep)

  function LOGOUT() {
    if (userId.value !== undefined) Cache.set('lastUid', userId.value)
    token.value = ''
    userId.value = undefined
    user.value = undefined
    storage.removeItem('LOGIN_STATUS_TOKEN')
    Cache.clear(CacheKeys.UID)
    Cache.clear(CacheKeys.USER_INFO)
    clearTokens()
  }
  // signs out completely when the server has rejected the token
  watch(token, now => now || LOGOUT(), { flush: 'sync' })

  /** Changes one field of the user record. */
  function changInfo<K extends keyof UserRecord>({ amount1, amount2 }: { amount1: K; amount2: UserRecord[K] }) {
    UPDATE_USERINFO({ ...userInfo.value, [amount1]: amount2 })
  }

  function SET_CHATURL(url: string) {
    chatUrl.value = url
  }

  /** Reloads the user record. Ignores the response if the user has changed or signed out meanwhile. */
  async function USERINFO() {
    const tokenAtStart = token.value
    const step = ++lastStep
    const { data } = await getUserInfo()
    if (token.value === tokenAtStart && step > savedStep) saveUser(data, step)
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

export const isCurrentUser = (uid?: string) => uid === String(useAppStore().uid)

/** Whether the page was opened by the user who is signed in now. Its results must not be shown to anybody else. */
export const isPageOfCurrentUser = ({ user }: OpenPage) => isCurrentUser(user)
