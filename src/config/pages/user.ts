import type { PageRecord } from './record'

export default {
  '/pages/user/index': { tab: true, text: 'black' },
  '/pages/webview/index': { bar: 'green', title: 'index.webview', linkQuery: ['url'], query: ['title'] },
  '/pages/common/agreement': { bar: 'green', linkQuery: ['type', 'lang'], query: ['appVersion'] },
  '/pages/users/privacy/index': { bar: 'green', title: 'index.privacyPolicy' },
  '/pages/users/terms_use/index': { bar: 'green', title: 'index.termsUse' },
  '/pages/users/feedback/index': { bar: 'green', title: 'index.feedback' },
  '/pages/users/about_us/index': { bar: 'green', title: 'index.aboutUs' },
  '/pages/user/privacy_settings/index': { signIn: true, bar: 'green', title: 'index.privacySettings' },
  '/pages/user/settings/index': { bar: 'white', title: 'index.settings' },
  '/pages/users/user_info/index': { signIn: true, bar: 'white', title: 'index.userInfo' },
  '/pages/profile/index': {},
  '/pages/helpCenter/index': { bar: 'green', title: 'help.center' },
  '/pages/users/web_page/index': { linkQuery: ['webUel'], query: ['title'] },
  '/pages/users/user_invite/index': { signIn: true, bar: 'green', title: 'invite.nav.title' },
} as const satisfies Record<string, PageRecord>
