// npm start: starts the app in the browser, with the sandbox as its backend.
import { installPackages, run } from './setup.mjs'

installPackages()
console.log('Building …')
run('vite', ['build', '--logLevel', 'warn'])
run('tsx', ['sandbox/start.ts'])
