/// <reference types="vite/client" />
/// <reference types="unplugin-icons/types/vue" />

interface ImportMetaEnv {
  readonly VITE_SERVER_URL?: string
  readonly VITE_AI_TRAVEL_URL?: string
  readonly VITE_TRAVEL_CDN?: string
  readonly VITE_TRAVEL_STORE_CN?: string
  readonly VITE_MAP_TILES?: string
  readonly VITE_MAP_ATTRIBUTION?: string
  readonly VITE_SECRET_KEY?: string
  readonly VITE_WEB_SITE?: string
  readonly VITE_SAMPLE_VIDEO?: string
  readonly VITE_GOOGLE_MAPS?: string
  readonly VITE_APPLE_MAPS?: string
  readonly VITE_SUPPORT_UID?: string
  readonly VITE_SUPPORT_EMAIL?: string
  readonly VITE_GROUP_CHAT?: string
  readonly VITE_PROCUREMENT_PHONE?: string
  readonly VITE_PROCUREMENT_EMAIL?: string
  readonly VITE_PROCUREMENT_WECHAT?: string
  readonly VITE_HALAL_ANALYZE_URL?: string
  readonly VITE_HALAL_WS_URL?: string
  readonly VITE_IOS_APP_ID?: string
  readonly VITE_ANDROID_PACKAGE?: string
  readonly VITE_GOOGLE_CLIENT_ID?: string
  readonly VITE_GOOGLE_IOS_CLIENT_ID?: string
  readonly VITE_FACEBOOK_APP_ID?: string
  readonly VITE_FACEBOOK_CLIENT_TOKEN?: string
  readonly VITE_WECHAT_APP_ID?: string
  readonly VITE_WECHAT_UNIVERSAL_LINK?: string
}
