import type { PageRecord } from './record'

export default {
  '/pages/users/user_pwd_edit/index': { signIn: true, bar: 'green', title: 'index.changePassword' },
  '/pages/users/user_phone/index': { signIn: true, bar: 'green', title: 'index.changePhoneNumber' },
  '/pages/common/verify/index': { signIn: true, query: ['account', 'scene', 'businessType', 'ticket'] },
  '/pages/common/bind/index': { signIn: true, query: ['type', 'account', 'ticket', 'scene', 'businessType', 'phoneCode', 'verified'] },
  '/pages/retrieve_password/index': { entrance: true },
  '/pages/auth/index': {},
  '/pages/users/retrievePassword/index': { entrance: true },
  '/pages/users/wechat_login/index': {},
  '/pages/users/login/index': { entrance: true },
  '/pages/users/register/index': { entrance: true, linkQuery: ['inviteCode'], once: true },
  '/pages/users/app_login/index': { entrance: true, query: ['authKey'] },
} as const satisfies Record<string, PageRecord>
