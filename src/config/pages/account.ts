import type { PageRecord } from './record'

export default {
  '/pages/users/user_pwd_edit/index': { bar: 'green', title: 'index.changePassword' },
  '/pages/users/user_phone/index': { bar: 'green', title: 'index.changePhoneNumber' },
  '/pages/common/verify/index': { query: ['account', 'scene', 'businessType', 'ticket'] },
  '/pages/common/bind/index': { query: ['type', 'account', 'ticket', 'scene', 'businessType', 'phoneCode', 'verified'] },
  '/pages/retrieve_password/index': {},
  '/pages/auth/index': {},
  '/pages/users/retrievePassword/index': {},
  '/pages/users/wechat_login/index': {},
  '/pages/users/login/index': {},
  '/pages/users/register/index': { query: ['inviteCode'] },
  '/pages/users/app_login/index': { query: ['authKey'] },
} as const satisfies Record<string, PageRecord>
