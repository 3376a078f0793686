const env = import.meta.env

/**
 * The fixed app configuration. Addresses and keys are settings of the build (see README);
 * in the browser build the sandbox answers on the page's own address.
 */
export const config = {
  HTTP_REQUEST_URL: env.VITE_SERVER_URL ?? '',
  HTTP_ADMIN_URL: env.VITE_SERVER_URL ?? '',
  /** The travel assistant and the travel posts have a backend of their own. */
  AI_TRAVEL_URL: env.VITE_AI_TRAVEL_URL ?? '',
  /** The network that delivers the posts' pictures, and the domain of their store in China: its addresses are led to the network. */
  TRAVEL_CDN: env.VITE_TRAVEL_CDN ?? '',
  TRAVEL_STORE_CN: env.VITE_TRAVEL_STORE_CN ?? '',
  HEADER: { 'content-type': 'application/json' },
  HEADERPARAMS: { 'content-type': 'application/x-www-form-urlencoded' },
  TOKENNAME: 'Authori-zation',
  EXPIRE: 0,
  LIMIT: 10,
  APP_CODE: 'tesmira',
  VERSION: '1.6.0',
  VERSION_CODE: 100600,
  SECRET_KEY: env.VITE_SECRET_KEY ?? '',
  SOURCE: 'office_android',
  /** Address of the image analysis of the second HTTP client; none is in use. */
  HALAL_ANALYZE_URL: env.VITE_HALAL_ANALYZE_URL ?? '',
  HALAL_WS_URL: env.VITE_HALAL_WS_URL ?? '',
  /** The app in the two stores. */
  IOS_APP_ID: env.VITE_IOS_APP_ID ?? '',
  ANDROID_PACKAGE: env.VITE_ANDROID_PACKAGE ?? 'com.tesmira.app',
  /** The account that answers when no support agent is known. */
  SUPPORT_UID: env.VITE_SUPPORT_UID ?? '',
  SUPPORT_EMAIL: env.VITE_SUPPORT_EMAIL ?? 'support@tesmira.example',
  /** How to reach the purchasing team; what is missing is not offered. The phone number is written for people ("+60 3 1234 5678") and answers on WhatsApp too. */
  PROCUREMENT_PHONE: env.VITE_PROCUREMENT_PHONE ?? '',
  PROCUREMENT_EMAIL: env.VITE_PROCUREMENT_EMAIL ?? '',
  /** What the team's WeChat code holds. */
  PROCUREMENT_WECHAT: env.VITE_PROCUREMENT_WECHAT ?? '',
  /** The invitation to the users' group chat; without one, those who ask reach the support. */
  GROUP_CHAT: env.VITE_GROUP_CHAT ?? '',
  /** What the sign-in services know this app by. */
  GOOGLE_CLIENT_ID: env.VITE_GOOGLE_CLIENT_ID ?? '',
  GOOGLE_IOS_CLIENT_ID: env.VITE_GOOGLE_IOS_CLIENT_ID ?? '',
  FACEBOOK_APP_ID: env.VITE_FACEBOOK_APP_ID ?? '',
  FACEBOOK_CLIENT_TOKEN: env.VITE_FACEBOOK_CLIENT_TOKEN ?? '',
  WECHAT_APP_ID: env.VITE_WECHAT_APP_ID ?? '',
  WECHAT_UNIVERSAL_LINK: env.VITE_WECHAT_UNIVERSAL_LINK ?? '',
  /** Maps on the web, where no map app answers. */
  GOOGLE_MAPS: env.VITE_GOOGLE_MAPS ?? 'https://www.google.com/maps/search/',
  APPLE_MAPS: env.VITE_APPLE_MAPS ?? 'https://maps.apple.com/',
  /** Where the planner's map gets its tiles ("…/{z}/{x}/{y}…") and whom it names for them; it does without. */
  MAP_TILES: env.VITE_MAP_TILES ?? '',
  MAP_ATTRIBUTION: env.VITE_MAP_ATTRIBUTION ?? '',
  /** The product's web site, for links that are shared. */
  WEB_SITE: env.VITE_WEB_SITE ?? 'https://www.tesmira.example',
  /** What the sample page for short videos plays. */
  SAMPLE_VIDEO: env.VITE_SAMPLE_VIDEO ?? '',
} as const
