const env = import.meta.env

/**
 * Fixed configuration of the app. URLs and keys are build settings (see README). In the browser build, the sandbox
 * responds at the page's own origin.
 */
export const config = {
  HTTP_REQUEST_URL: env.VITE_SERVER_URL ?? '',
  HTTP_ADMIN_URL: env.VITE_SERVER_URL ?? '',
  /** Backend of the travel assistant and the travel posts. */
  AI_TRAVEL_URL: env.VITE_AI_TRAVEL_URL ?? '',
  /** The CDN for pictures of posts, and the domain of their object store in China, whose URLs are replaced with CDN URLs. */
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
  /** URL of the image analysis in the second HTTP client; currently unused. */
  HALAL_ANALYZE_URL: env.VITE_HALAL_ANALYZE_URL ?? '',
  HALAL_WS_URL: env.VITE_HALAL_WS_URL ?? '',
  /** The app's ids in the two app stores. */
  IOS_APP_ID: env.VITE_IOS_APP_ID ?? '',
  ANDROID_PACKAGE: env.VITE_ANDROID_PACKAGE ?? 'com.tesmira.app',
  /** The account that receives messages when no support agent is known. */
  SUPPORT_UID: env.VITE_SUPPORT_UID ?? '',
  SUPPORT_EMAIL: env.VITE_SUPPORT_EMAIL ?? 'support@tesmira.example',
  /**
   * Contact details of the purchasing team; missing ones are not shown. The phone number is formatted for display ("+60
   * 3 1234 5678") and is also used for WhatsApp.
   */
  PROCUREMENT_PHONE: env.VITE_PROCUREMENT_PHONE ?? '',
  PROCUREMENT_EMAIL: env.VITE_PROCUREMENT_EMAIL ?? '',
  /** Content of the team's WeChat QR code. */
  PROCUREMENT_WECHAT: env.VITE_PROCUREMENT_WECHAT ?? '',
  /** Invitation link to the users' group chat; without one, users are sent to customer support. */
  GROUP_CHAT: env.VITE_GROUP_CHAT ?? '',
  /** Ids of this app at the sign-in services. */
  GOOGLE_CLIENT_ID: env.VITE_GOOGLE_CLIENT_ID ?? '',
  GOOGLE_IOS_CLIENT_ID: env.VITE_GOOGLE_IOS_CLIENT_ID ?? '',
  FACEBOOK_APP_ID: env.VITE_FACEBOOK_APP_ID ?? '',
  FACEBOOK_CLIENT_TOKEN: env.VITE_FACEBOOK_CLIENT_TOKEN ?? '',
  WECHAT_APP_ID: env.VITE_WECHAT_APP_ID ?? '',
  WECHAT_UNIVERSAL_LINK: env.VITE_WECHAT_UNIVERSAL_LINK ?? '',
  /** Map websites, used when no map app can be opened. */
  GOOGLE_MAPS: env.VITE_GOOGLE_MAPS ?? 'https://www.google.com/maps/search/',
  APPLE_MAPS: env.VITE_APPLE_MAPS ?? 'https://maps.apple.com/',
  /** URL template of the planner's map tiles ("…/{z}/{x}/{y}…") and their attribution; the map also works without tiles. */
  MAP_TILES: env.VITE_MAP_TILES ?? '',
  MAP_ATTRIBUTION: env.VITE_MAP_ATTRIBUTION ?? '',
  /** The product's website, for shared links. */
  WEB_SITE: env.VITE_WEB_SITE ?? 'https://www.tesmira.example',
  /** Video for the sample page of short videos. */
  SAMPLE_VIDEO: env.VITE_SAMPLE_VIDEO ?? '',
} as const
