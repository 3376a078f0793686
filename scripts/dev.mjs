// npm run dev: the app with hot reload, and the sandbox behind it.
import { spawn } from 'node:child_process'
import { installPackages, run } from './setup.mjs'

installPackages()
const sandbox = spawn('node_modules/.bin/tsx', ['watch', 'sandbox/start.ts'], { stdio: 'inherit', env: { ...process.env, PORT: '5180' } })
process.on('exit', () => sandbox.kill())
run('vite', [])
