// npm run android | npm run ios: the web part, the project brought up to date, and the platform's own tool.
import { installPackages, run } from './setup.mjs'

const platform = process.argv[2]
const onlyBuild = process.argv.includes('--no-open')
installPackages()
const { loadEnv } = await import('vite')
if (!loadEnv('production', '.').VITE_SERVER_URL) console.warn('VITE_SERVER_URL is not set: on a phone the app will find no server.')
run('vite', ['build', '--logLevel', 'warn'])
// Capacitor's command line asks for a newer Node than the app does: npm brings one for it alone
const capacitor = (...args) => run('npx', ['--yes', '--loglevel=error', '--package=node@24', '--package=@capacitor/cli@8', '--', 'cap', ...args])
capacitor('sync', platform)
if (!onlyBuild) capacitor('open', platform)
