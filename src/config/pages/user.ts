import type { PageConfig } from './pageConfig'

export default {
  '/pages/user/index': { tab: true },
  '/pages/webview/index': { titleBar: 'green', title: 'index.webview', linkQuery: ['url'], query: ['title'] },
  '/pages/common/agreement': { titleBar: 'green', linkQuery: ['type', 'lang'], query: ['appVersion'] },
  '/pages/users/privacy/index': { titleBar: 'green', title: 'index.privacyPolicy' },
  '/pages/users/terms_use/index': { titleBar: 'green', title: 'index.termsUse' },
  '/pages/users/feedback/index': { titleBar: 'green', title: 'index.feedback' },
  '/pages/users/about_us/index': { titleBar: 'green', title: 'index.aboutUs' },
  '/pages/user/privacy_settings/index': { signIn: true, titleBar: 'green', title: 'index.privacySettings' },
  '/pages/user/settings/index': { titleBar: 'white', title: 'index.settings' },
  '/pages/users/user_info/index': { signIn: true, titleBar: 'white', title: 'index.userInfo' },
  '/pages/profile/index': {},
  '/pages/helpCenter/index': { titleBar: 'green', title: 'help.center' },
  '/pages/users/web_page/index': { linkQuery: ['webUel'], query: ['title'] },
  '/pages/users/user_invite/index': { signIn: true, titleBar: 'green', title: 'invite.nav.title' },
} as const satisfies Record<string, PageConfig>
