import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getUserInfo } from '@/api/user'
import { translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { Cache, storage } from '@/utils/storage/cache'
import { toPageUrl, openPage, closeAllAndOpen, switchTab, getTopPage } from '@/utils/screen/pageStack'
import { redirectAfterSignIn, useSignIn } from './signIn'

vi.mock('@/api/user', async actual => ({ ...(await actual<object>()), getUserInfo: vi.fn() }))

beforeEach(() => setActivePinia(createPinia()))

const HOME = '/pages/index/index'
const SURVEY = '/pages/survey/index'

const DETAIL = '/pages/travels/travel_product_detail/index?id=7'

test.each([
  ['a known user goes Home', true, 'en', undefined, HOME],
  ['or to what they wanted', true, 'en', DETAIL, DETAIL],
  ['but not back to the door', true, 'en', '/pages/users/login/index?from=1', HOME],
  ['nor to a page that there is not', true, 'en', '/pages/nowhere', HOME],
  ['a new user meets the survey', false, 'en', undefined, SURVEY],
  ['after what they wanted', false, 'en', DETAIL, DETAIL],
  ['unless they read Chinese', undefined, 'zh-Hant', undefined, HOME],
] as const)('%s', async (_, isComplete, language, wanted, reached) => {
  await translator.setLocale(language)
  useAppStore().UPDATE_USERINFO({ isComplete })
  closeAllAndOpen('/pages/users/login/index')
  if (wanted) Cache.set('login_back_url', wanted)
  redirectAfterSignIn()
  expect(toPageUrl(getTopPage()!)).toBe(reached)
  expect(Cache.has('login_back_url')).toBe(false)
})

test('whoever was led to the survey is not reminded of it at Home the same day', async () => {
  await translator.setLocale('en')
  useAppStore().SETUID(7)
  closeAllAndOpen('/pages/users/login/index')
  redirectAfterSignIn()
  expect(Date.now() - Number(storage.getItem('survey_remind_7'))).toBeLessThan(60_000)
})

test('they go back to the page that they came from as it stands, whatever doors they tried', () => {
  switchTab('/pages/message/list')
  switchTab('/pages/travel/index')
  switchTab('/pages/message/list')
  openPage('/pages/users/login/index')
  redirectAfterSignIn()
  expect(getTopPage()!.path).toBe('/pages/message/list')

  openPage('/pages/common/agreement', { type: 'termsOfUse' })
  const page = getTopPage()
  openPage('/pages/users/login/index')
  openPage('/pages/users/register/index')
  openPage('/pages/helpCenter/index')
  redirectAfterSignIn()
  expect(getTopPage()).toBe(page)
  redirectAfterSignIn()
  expect(getTopPage(), 'who has left the door stays where they are').toBe(page)
})

test('a sign-in is repeated when it brought nothing; after one that did, only the user record is asked for again', async () => {
  const signIn = vi.fn().mockResolvedValue({ code: 200, data: { token: 'T', uid: 7 } })
  signIn.mockResolvedValueOnce({ code: 200, data: null })
  vi.mocked(getUserInfo)
    .mockRejectedValueOnce('Server busy')
    .mockResolvedValue({ code: 200, data: { uid: 7 } })
  const signInWithCode = useSignIn()
  await expect(signInWithCode('amina 123456', signIn)).rejects.toBeTruthy()
  await expect(signInWithCode('amina 123456', signIn)).rejects.toBe('Server busy')
  await signInWithCode('amina 123456', signIn)
  expect(signIn).toHaveBeenCalledTimes(2)
  expect(useAppStore()).toMatchObject({ isLogin: true, userInfo: { uid: 7 } })
})

test('a form that was filled in waits for them, whatever else they wanted', () => {
  switchTab(HOME)
  openPage('/pages/restaurants/comment_add/index', { rid: 201 })
  const form = getTopPage()!
  form.dirtyForms.add('review')
  openPage('/pages/users/login/index')
  openPage('/pages/users/register/index')
  Cache.set('login_back_url', DETAIL)
  redirectAfterSignIn()
  expect(getTopPage()).toBe(form)
})
