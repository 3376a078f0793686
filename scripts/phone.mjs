// npm run android | npm run ios: builds the web app, updates the native project and starts the platform's own tool.
import { existsSync, readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import { installPackages, run } from './setup.mjs'

const REQUIRED = ['VITE_SERVER_URL', 'VITE_SECRET_KEY', 'VITE_WEB_SITE', 'VITE_SUPPORT_EMAIL']
/** Addresses that the app loads itself, instead of opening them in another app. */
const ADDRESSES = [
  'VITE_SERVER_URL',
  'VITE_AI_TRAVEL_URL',
  'VITE_WEB_SITE',
  'VITE_TRAVEL_CDN',
  'VITE_MAP_TILES',
  'VITE_SAMPLE_VIDEO',
]
/** The feature that is disabled if a setting is missing. The README describes each setting. */
const DISABLED_FEATURES = {
  VITE_AI_TRAVEL_URL: 'the travel assistant and the travel posts',
  VITE_MAP_TILES: "the ground of the planner's map",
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
  ios: {
    VITE_GOOGLE_IOS_CLIENT_ID: 'sign-in with Google',
    VITE_WECHAT_UNIVERSAL_LINK: 'WeChat',
    VITE_IOS_APP_ID: 'ratings in the store',
  },
}

const platform = process.argv[2]
const onlyBuild = process.argv.includes('--no-open')
const readSettings = file => (existsSync(file) ? parseEnv(readFileSync(file, 'utf8')) : {})
// .env contains the settings of the browser build for the sandbox. Vite reads it too, so a phone build replaces them,
// if only with empty values
const sandbox = readSettings('.env')
const settings = Object.fromEntries(Object.keys(sandbox).map(name => [name, '']))
for (const [name, value] of Object.entries({ ...readSettings('.env.phone'), ...process.env }))
  if (name.startsWith('VITE_')) settings[name] = value

const problems = []
for (const name of REQUIRED)
  if (!settings[name])
    problems.push(`${name} is missing: set it in the environment or in .env.phone. README.md describes it.`)
for (const name of ADDRESSES) {
  const value = settings[name]
  if (value && !value.startsWith('https://'))
    problems.push(`${name} is "${value}", but must begin with "https://": phones block everything else.`)
}
const key = settings.VITE_SECRET_KEY
if (key && key === sandbox.VITE_SECRET_KEY)
  problems.push("VITE_SECRET_KEY is the sandbox's key, but must be the one that the server uses.")
else if (key && key.length !== 32) problems.push(`VITE_SECRET_KEY has ${key.length} characters, but must have 32.`)
if (problems.length) {
  console.error(problems.join('\n'))
  process.exit(1)
}

const missing = Object.entries({ ...DISABLED_FEATURES, ...DISABLED_BY_PLATFORM[platform] }).filter(
  ([name]) => !settings[name],
)
if (missing.length)
  console.warn(
    [
      'Missing settings, and what is off without them:',
      ...missing.map(([name, feature]) => `  ${name}: ${feature}`),
    ].join('\n'),
  )

installPackages()
run('vite', ['build', '--logLevel', 'warn'], { env: settings })
// Capacitor's command line requires a newer version of Node than the app, which npm installs only for this command
const capacitor = (...args) =>
  run('npx', ['--yes', '--loglevel=error', '--package=node@24', '--package=@capacitor/cli@8', '--', 'cap', ...args])
capacitor('sync', platform)
if (!onlyBuild) capacitor('open', platform)
