/** Where each service takes shares from the web. */
export const SHARE_HOSTS = {
  whatsapp: 'https://api.whatsapp.com',
  telegram: 'https://t.me',
  facebook: 'https://www.facebook.com',
  twitter: 'https://x.com',
  linkedin: 'https://www.linkedin.com',
  threads: 'https://www.threads.net',
  snapchat: 'https://www.snapchat.com',
} as const

/** Takes a text for whomever the user then chooses. */
export const WHATSAPP_SHARE_URL = 'https://wa.me'

export const WECHAT_DOWNLOAD = 'https://www.wechat.com'
export const TIKTOK_WEBSITE = 'https://www.tiktok.com'
