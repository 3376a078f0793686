// npm run android | npm run ios: builds the web app, updates the native project and starts the platform's own tool.
import { readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import { installPackages, run } from './setup.mjs'

/** The feature that is disabled if a setting is missing. The README describes each setting. */
const DISABLED_FEATURES = {
  VITE_SERVER_URL: 'everything that a server knows',
  VITE_WEB_SITE: 'shared links, and the way to the web site',
  VITE_AI_TRAVEL_URL: 'the travel assistant and the travel posts',
  VITE_MAP_TILES: "the ground of the planner's map",
  VITE_SUPPORT_UID: 'the support chat while no agent is listed',
  VITE_SUPPORT_EMAIL: 'mail to the support',
  VITE_GROUP_CHAT: "the users' group chat",
  VITE_PROCUREMENT_PHONE: 'calls to the purchasing team',
  VITE_PROCUREMENT_EMAIL: 'mail to the purchasing team',
  VITE_PROCUREMENT_WECHAT: "the purchasing team's WeChat code",
  VITE_SAMPLE_VIDEO: 'the sample of the short videos',
  VITE_GOOGLE_CLIENT_ID: 'sign-in with Google',
  VITE_WECHAT_APP_ID: 'WeChat',
}
const DISABLED_BY_PLATFORM = {
  android: {},
  ios: { VITE_GOOGLE_IOS_CLIENT_ID: 'sign-in with Google', VITE_WECHAT_UNIVERSAL_LINK: 'WeChat', VITE_IOS_APP_ID: 'ratings in the store' },
}

const platform = process.argv[2]
const onlyBuild = process.argv.includes('--no-open')
installPackages()
const { loadEnv } = await import('vite')
// .env contains the settings of the browser build for the sandbox, which must not be used in a phone build
const sandbox = parseEnv(readFileSync('.env', 'utf8'))
const settings = loadEnv('phone', '.')
for (const [name, value] of Object.entries(sandbox)) if (settings[name] === value) settings[name] = ''
if (settings.VITE_SECRET_KEY?.length !== 32) {
  console.error('VITE_SECRET_KEY is missing: 32 characters that the app shares with its server, from the environment or .env.phone.')
  process.exit(1)
}
const missing = Object.entries({ ...DISABLED_FEATURES, ...DISABLED_BY_PLATFORM[platform] }).filter(([name]) => !settings[name])
if (missing.length) console.warn(['Missing settings, and what is off without them:', ...missing.map(([name, feature]) => `  ${name}: ${feature}`)].join('\n'))

run('vite', ['build', '--logLevel', 'warn'], { env: settings })
// Capacitor's command line requires a newer version of Node than the app, which npm installs only for this command
const capacitor = (...args) => run('npx', ['--yes', '--loglevel=error', '--package=node@24', '--package=@capacitor/cli@8', '--', 'cap', ...args])
capacitor('sync', platform)
if (!onlyBuild) capacitor('open', platform)
