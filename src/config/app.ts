const env = import.meta.env

/**
 * Settings of the app. Those from `env` are given when it is built, see README. Without `VITE_SERVER_URL`, requests go
 * to the page's own address, where the sandbox responds.
 */
export const config = {
  /** The main backend. */
  HTTP_REQUEST_URL: env.VITE_SERVER_URL ?? '',
  /** Not used by the app. */
  HTTP_ADMIN_URL: env.VITE_SERVER_URL ?? '',
  /** Backend of the travel assistant and the travel posts. */
  AI_TRAVEL_URL: env.VITE_AI_TRAVEL_URL ?? '',
  /**
   * The CDN for pictures of travel posts, and the domain of their store in China. `buildCdnUrl` replaces URLs of that
   * domain, and of S3, with those of the CDN.
   */
  TRAVEL_CDN: env.VITE_TRAVEL_CDN ?? '',
  TRAVEL_STORE_CN: env.VITE_TRAVEL_STORE_CN ?? '',
  /** The content types of requests: `HEADER` for JSON, `HEADERPARAMS` for forms. */
  HEADER: { 'content-type': 'application/json' },
  HEADERPARAMS: { 'content-type': 'application/x-www-form-urlencoded' },
  /** Name of the request header with the sign-in token. The server expects this spelling. */
  TOKENNAME: 'Authori-zation',
  /** Not used by the app. */
  EXPIRE: 0,
  /** Rows per page of a list, unless a screen sets another number. */
  LIMIT: 10,
  APP_CODE: 'tesmira',
  VERSION: '1.6.0',
  VERSION_CODE: 100600,
  /** The AES key for the request header "X-App-Data". */
  SECRET_KEY: env.VITE_SECRET_KEY ?? '',
  /**
   * Where Android users get the app: "office_android" stands for the website. Updates then come from there, not from a
   * store.
   */
  SOURCE: 'office_android',
  /** URLs of a service that analyses photos of food, for requests and for its WebSocket. No screen uses it yet. */
  HALAL_ANALYZE_URL: env.VITE_HALAL_ANALYZE_URL ?? '',
  HALAL_WS_URL: env.VITE_HALAL_WS_URL ?? '',
  /** The app's ids in the two app stores. */
  IOS_APP_ID: env.VITE_IOS_APP_ID ?? '',
  ANDROID_PACKAGE: env.VITE_ANDROID_PACKAGE ?? 'com.tesmira.app',
  /** Id of the user who receives messages to support when there is no list of agents. */
  SUPPORT_UID: env.VITE_SUPPORT_UID ?? '',
  SUPPORT_EMAIL: env.VITE_SUPPORT_EMAIL ?? 'support@tesmira.example',
  /**
   * How to reach the team that buys for users. Empty values are not shown. The phone number is written as users see it
   * ("+60 3 1234 5678"), and is also the team's WhatsApp number.
   */
  PROCUREMENT_PHONE: env.VITE_PROCUREMENT_PHONE ?? '',
  PROCUREMENT_EMAIL: env.VITE_PROCUREMENT_EMAIL ?? '',
  /** What the QR code contains with which users add the team in WeChat. */
  PROCUREMENT_WECHAT: env.VITE_PROCUREMENT_WECHAT ?? '',
  /** Link to the group chat for users of the app. If empty, its button opens customer support instead. */
  GROUP_CHAT: env.VITE_GROUP_CHAT ?? '',
  /** The ids under which this app is registered with the services for signing in. */
  GOOGLE_CLIENT_ID: env.VITE_GOOGLE_CLIENT_ID ?? '',
  GOOGLE_IOS_CLIENT_ID: env.VITE_GOOGLE_IOS_CLIENT_ID ?? '',
  FACEBOOK_APP_ID: env.VITE_FACEBOOK_APP_ID ?? '',
  FACEBOOK_CLIENT_TOKEN: env.VITE_FACEBOOK_CLIENT_TOKEN ?? '',
  WECHAT_APP_ID: env.VITE_WECHAT_APP_ID ?? '',
  WECHAT_UNIVERSAL_LINK: env.VITE_WECHAT_UNIVERSAL_LINK ?? '',
  /** Addresses with which places are opened in Google Maps and Apple Maps. */
  GOOGLE_MAPS: env.VITE_GOOGLE_MAPS ?? 'https://www.google.com/maps/search/',
  APPLE_MAPS: env.VITE_APPLE_MAPS ?? 'https://maps.apple.com/',
  /**
   * URL of the tiles from which the travel planner draws its map ("…/{z}/{x}/{y}…"), and who must be named as their
   * source. Without them, the map is empty.
   */
  MAP_TILES: env.VITE_MAP_TILES ?? '',
  MAP_ATTRIBUTION: env.VITE_MAP_ATTRIBUTION ?? '',
  /** The website to which shared links lead. */
  WEB_SITE: env.VITE_WEB_SITE ?? 'https://www.tesmira.example',
  /** Video for the sample page of short videos. */
  SAMPLE_VIDEO: env.VITE_SAMPLE_VIDEO ?? '',
} as const
