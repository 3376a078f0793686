import { createPinia, setActivePinia } from 'pinia'
import { nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { getUserInfo, type UserRecord } from '@/api/user'
import { openRecordStore } from '@/platform/recordStore'
import { openPage, openPages, closeAllAndOpen } from '@/utils/screen/pageStack'
import { Cache } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'
import { useAppStore } from './app'

vi.mock('@/api/user', async actual => ({ ...(await actual<object>()), getUserInfo: vi.fn() }))
setActivePinia(createPinia())
const store = useAppStore()

test('a late response does not overwrite newer user data', async () => {
  store.LOGIN({ token: 'T' })
  // a single field would pass for all of the data that is still being loaded
  store.changInfo({ amount1: 'integral', amount2: 5 })
  expect([store.userInfo, Cache.has('USER_INFO')]).toEqual([{}, false])
  const responses: ((record: UserRecord) => void)[] = []
  vi.mocked(getUserInfo).mockImplementation(
    () => new Promise(resolve => responses.push(data => resolve({ code: 200, data }))),
  )
  const [first, second, third] = [store.USERINFO(), store.USERINFO(), store.USERINFO()]
  responses[1]!({ email: 'new@b.c' })
  await second
  responses[0]!({ email: 'old@b.c' })
  await first
  expect(store.userInfo).toEqual({ email: 'new@b.c' })
  store.changInfo({ amount1: 'nickname', amount2: 'Sara' })
  responses[2]!({ email: 'new@b.c', nickname: 'Amina' })
  await third
  expect(store.userInfo.nickname).toBe('Sara')
  // the user signs out before the response
  const fourth = store.USERINFO()
  store.LOGOUT()
  responses[3]!({ email: 'new@b.c' })
  await fourth
  expect([store.userInfo, Cache.has('USER_INFO')]).toEqual([{}, false])
})

test('data and pages are kept if the same user signs in again, but not for another user', async () => {
  const onUserChange = vi.fn()
  clearOnUserChange(onUserChange)
  const packagePhotos = openRecordStore('processing_scan_tasks')
  await packagePhotos.put('a', {})
  const signIn = async (uid: number) => {
    store.LOGIN({ token: `T${uid}` })
    store.SETUID(uid)
    await nextTick()
  }
  await signIn(1)
  store.UPDATE_USERINFO({ phone: '123456789' })
  Cache.set('phoneCode', '60123456789')
  Cache.set('AI_TRAVEL_AUTH', '{"token":"T"}')
  closeAllAndOpen('/pages/index/index')
  openPage('/pages/common/verify/index', { account: '60123456789' })
  openPages.value.at(-1)!.user = '1'
  openPage('/pages/users/login/index')

  store.LOGOUT()
  // tokens for other services
  expect(Cache.has('AI_TRAVEL_AUTH')).toBe(false)
  await signIn(1)
  expect([
    onUserChange.mock.calls.length,
    openPages.value.length,
    Cache.has('phoneCode'),
    await packagePhotos.count(),
  ]).toEqual([0, 3, true, 1])
  store.LOGOUT()
  await signIn(2)
  expect([onUserChange.mock.calls.length, store.userInfo, Cache.has('phoneCode')]).toEqual([1, {}, false])
  await expect.poll(() => packagePhotos.count()).toBe(0)
  expect(openPages.value.map(({ path }) => path)).toEqual(['/pages/index/index', '/pages/users/login/index'])
})
