import type { PageConfig } from './pageConfig'

export default {
  '/pages/users/user_pwd_edit/index': { signIn: true, titleBar: 'green', title: 'index.changePassword' },
  '/pages/users/user_phone/index': { signIn: true, titleBar: 'green', title: 'index.changePhoneNumber' },
  '/pages/common/verify/index': { signIn: true, query: ['account', 'scene', 'businessType', 'ticket'] },
  '/pages/common/bind/index': {
    signIn: true,
    query: ['type', 'account', 'ticket', 'scene', 'businessType', 'phoneCode', 'verified'],
  },
  '/pages/retrieve_password/index': { isAuthScreen: true },
  '/pages/auth/index': {},
  '/pages/users/retrievePassword/index': { isAuthScreen: true },
  '/pages/users/wechat_login/index': {},
  '/pages/users/login/index': { isAuthScreen: true },
  '/pages/users/register/index': { isAuthScreen: true, linkQuery: ['inviteCode'], singleInstance: true },
  '/pages/users/app_login/index': { isAuthScreen: true, query: ['authKey'] },
} as const satisfies Record<string, PageConfig>
