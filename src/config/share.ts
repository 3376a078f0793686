/** The websites on which users share links, by service. */
export const SHARE_HOSTS = {
  whatsapp: 'https://api.whatsapp.com',
  telegram: 'https://t.me',
  facebook: 'https://www.facebook.com',
  twitter: 'https://x.com',
  linkedin: 'https://www.linkedin.com',
  threads: 'https://www.threads.net',
  snapchat: 'https://www.snapchat.com',
} as const

/** Opens WhatsApp with a text. The user chooses who receives it, unless a phone number is appended as the path. */
export const WHATSAPP_SHARE_URL = 'https://wa.me'

export const WECHAT_DOWNLOAD_URL = 'https://www.wechat.com'
export const TIKTOK_URL = 'https://www.tiktok.com'
