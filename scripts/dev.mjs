// npm run dev: starts the app with hot reload, and a sandbox as its backend.
import { spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { installPackages } from './setup.mjs'

/** Uses a free port, because `npm start` may be running at the same time. */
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
const start = (script, args, env) =>
  spawn(process.execPath, [script, ...args], { stdio: 'inherit', env: { ...process.env, ...env } })
const servers = [
  start('node_modules/tsx/dist/cli.mjs', ['watch', 'sandbox/start.ts', '--behind-vite'], {
    PORT: port,
    HOST: '127.0.0.1',
  }),
  start('node_modules/vite/bin/vite.js', [PORT && `--port=${PORT}`, HOST && `--host=${HOST}`].filter(Boolean), {
    SANDBOX: `http://127.0.0.1:${port}`,
  }),
]
// if one server ends, end the other one and this command too
for (const server of servers) server.on('exit', () => process.exit())
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit())
process.on('exit', () => servers.forEach(server => server.kill()))
