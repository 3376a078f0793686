import { expect, test } from 'vitest'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { getSignInErrorMessage, type SignInService } from './platformSignIn'

test.each<[SignInService, unknown, TextKey]>([
  ['apple', { errMsg: 'error 1000', message: 'error 1000' }, 'login.appleLoginFailed'],
  ['google', { errMsg: 'offline', message: 'NETWORK_ERROR' }, 'login.networkErrorPleaseCheck'],
  ['google', { errMsg: 'none', message: 'SIGN_IN_REQUIRED' }, 'login.googleSignInRequired'],
  ['google', { errMsg: 'none', message: 'API_NOT_AVAILABLE' }, 'login.googlePlayServicesRequired'],
  ['wechat', { errMsg: 'WeChat is not installed on this device.' }, 'login.wechatNotInstalled'],
  ['wechat', { errMsg: 'not supported in a browser' }, 'login.wechatNotSupported'],
  ['wechat', undefined, 'request.unknownError'],
])('for a sign-in with %s, the error %j is shown as the text "%s"', (service, error, textKey) => {
  expect(getSignInErrorMessage(service, error)).toBe(t(textKey))
})

test('an error message from the server is shown unchanged', () => {
  expect(getSignInErrorMessage('google', 'This account is locked')).toBe('This account is locked')
})
