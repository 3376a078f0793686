// npm run dev: the app with hot reload, and a sandbox behind it.
import { spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { installPackages, run } from './setup.mjs'

/** `npm start` may be running beside this. */
const freePort = () =>
  new Promise(resolve => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address()
      probe.close(() => resolve(port))
    })
  })

installPackages()
const { PORT, HOST } = process.env
const port = await freePort()
const sandbox = spawn('node_modules/.bin/tsx', ['watch', 'sandbox/start.ts', '--behind-vite'], { stdio: 'inherit', env: { ...process.env, PORT: port, HOST: '127.0.0.1' } })
process.on('exit', () => sandbox.kill())
run('vite', [PORT && `--port=${PORT}`, HOST && `--host=${HOST}`].filter(Boolean), { env: { SANDBOX: `http://127.0.0.1:${port}` } })
