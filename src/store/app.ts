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

/** The signed-in user and the few values that all screens share. Screens change them only through these actions. */
export const useAppStore = defineStore('app', () => {
  token.value = storage.getItem('LOGIN_STATUS_TOKEN') || ''
  userId.value = Cache.get(CacheKeys.UID)
  const user = ref(userRecord(Cache.get(CacheKeys.USER_INFO)))
  const chatUrl = ref('')

  const isLogin = computed(() => token.value !== '')
  const userInfo = computed<UserRecord>(() => user.value ?? {})

  /** Questions for the user record and changes of it, counted: an answer does not undo what came after its question. */
  let steps = 0
  let latest = 0

  function LOGIN(login: { token: string; loginType?: string }) {
    token.value = login.token
    storage.setItem('LOGIN_STATUS_TOKEN', login.token)
  }

  function SETUID(id: number | string) {
    const former = userId.value ?? Cache.get('lastUid')
    userId.value = id
    Cache.set(CacheKeys.UID, id)
    // open forms store what a guest has typed again, under this user
    deleteUserInput('')
    if (former === undefined || String(former) === String(id)) return
    user.value = undefined
    Cache.clear(CacheKeys.USER_INFO)
    clearTokens()
    closePagesOfUser(String(former))
    // once the pages have closed
    void nextTick(clearUserData)
  }

  function keep(record: UserRecord, step: number) {
    latest = step
    user.value = record
    Cache.set(CacheKeys.USER_INFO, record)
  }

  const UPDATE_USERINFO = (record: UserRecord) => keep(record, ++steps)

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
  // the server ends a sign-in as the user does
  watch(token, now => now || LOGOUT(), { flush: 'sync' })

  /** One field of the user record after an edit. */
  function changInfo<K extends keyof UserRecord>({ amount1, amount2 }: { amount1: K; amount2: UserRecord[K] }) {
    UPDATE_USERINFO({ ...userInfo.value, [amount1]: amount2 })
  }

  function SET_CHATURL(url: string) {
    chatUrl.value = url
  }

  /** Loads the user record anew. An answer that comes after a sign-out is nobody's. */
  async function USERINFO() {
    const asked = token.value
    const step = ++steps
    const { data } = await getUserInfo()
    if (token.value === asked && step > latest) keep(data, step)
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

/** It was opened by whoever is signed in now: what comes of it is for nobody else. */
export const isPageOfCurrentUser = ({ user }: OpenPage) => isCurrentUser(user)
