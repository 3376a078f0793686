import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getUserInfo } from '@/api/user'
import { translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { Cache, storage } from '@/utils/storage/cache'
import { toPageUrl, openPage, closeAllAndOpen, switchTab, getTopPage } from '@/utils/screen/pageStack'
import { SignInRequiredError } from '@/utils/server/errors'
import { redirectAfterSignIn, useSignIn } from './signIn'

vi.mock('@/api/user', async actual => ({ ...(await actual<object>()), getUserInfo: vi.fn() }))

beforeEach(() => setActivePinia(createPinia()))

const HOME = '/pages/index/index'
const SURVEY = '/pages/survey/index'

const DETAIL = '/pages/travels/travel_product_detail/index?id=7'

test.each([
  ['a user who has completed the survey goes to Home', true, 'en', undefined, HOME],
  ['a stored URL is opened instead of Home', true, 'en', DETAIL, DETAIL],
  ['a stored URL of a sign-in page is ignored', true, 'en', '/pages/users/login/index?from=1', HOME],
  ['a stored URL of an unknown page is ignored', true, 'en', '/pages/nowhere', HOME],
  ['a new user goes to the survey', false, 'en', undefined, SURVEY],
  ['a stored URL is opened instead of the survey', false, 'en', DETAIL, DETAIL],
  ['the survey is skipped in Chinese', undefined, 'zh-Hant', undefined, HOME],
] as const)('%s', async (_, isComplete, language, storedUrl, expectedUrl) => {
  await translator.setLocale(language)
  useAppStore().UPDATE_USERINFO({ isComplete })
  closeAllAndOpen('/pages/users/login/index')
  if (storedUrl) Cache.set('login_back_url', storedUrl)
  redirectAfterSignIn()
  expect(toPageUrl(getTopPage()!)).toBe(expectedUrl)
  expect(Cache.has('login_back_url')).toBe(false)
})

test('opening the survey postpones its reminder on Home', async () => {
  await translator.setLocale('en')
  useAppStore().SETUID(7)
  closeAllAndOpen('/pages/users/login/index')
  redirectAfterSignIn()
  expect(Date.now() - Number(storage.getItem('survey_remind_7'))).toBeLessThan(60_000)
})

test('signing in returns to the page that was open before the sign-in pages', () => {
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
  expect(getTopPage(), 'users who have left the sign-in screen stay where they are').toBe(page)
})

test('a retry repeats the sign-in request only if that has returned no token', async () => {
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

test('if the token is revoked before the profile is loaded, the next attempt signs in again', async () => {
  const signIn = vi.fn().mockResolvedValue({ code: 200, data: { token: 'T', uid: 7 } })
  vi.mocked(getUserInfo)
    .mockRejectedValueOnce('Server busy')
    .mockRejectedValueOnce(new SignInRequiredError({}))
    .mockResolvedValue({ code: 200, data: { uid: 7 } })
  const signInWithPassword = useSignIn()
  await expect(signInWithPassword('amina', signIn)).rejects.toBe('Server busy')
  await signInWithPassword('amina', signIn)
  expect(signIn).toHaveBeenCalledTimes(2)
})

test('signing in returns to a form with unsaved input instead of opening the stored URL', () => {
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
