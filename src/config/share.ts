/** The websites that accept shares, by service. */
export const SHARE_HOSTS = {
  whatsapp: 'https://api.whatsapp.com',
  telegram: 'https://t.me',
  facebook: 'https://www.facebook.com',
  twitter: 'https://x.com',
  linkedin: 'https://www.linkedin.com',
  threads: 'https://www.threads.net',
  snapchat: 'https://www.snapchat.com',
} as const

/** Shares a text with a contact that the user chooses in WhatsApp. */
export const WHATSAPP_SHARE_URL = 'https://wa.me'

export const WECHAT_DOWNLOAD = 'https://www.wechat.com'
export const TIKTOK_WEBSITE = 'https://www.tiktok.com'
