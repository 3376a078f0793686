import { spawnSync } from 'node:child_process'
import { createInterface } from 'node:readline'
import { SAMPLE_ACCOUNT } from './people'
import { Sandbox } from './sandbox'

const wantedPort = Number(process.env.PORT ?? 5180)
const start = (port: number) => new Sandbox(line => console.log(`  [sandbox] ${line}`)).start(port)

const sandbox = await start(wantedPort).catch((error: NodeJS.ErrnoException) => {
  // only fail if the port was explicitly requested
  if (error.code !== 'EADDRINUSE' || process.env.PORT) throw error
  return start(0)
})
// benchmarks start with a signed-in user
if (process.env.SANDBOX_TOKEN) sandbox.world.tokens.set(process.env.SANDBOX_TOKEN, 1)
// in development, Vite serves the app and prints its URL
const addresses = process.argv.includes('--behind-vite')
  ? ''
  : `
  Tesmira runs at ${sandbox.url}
  In a frame of a phone's size: ${sandbox.url}/static/html/`
console.log(`${addresses}
  Sign in as ${SAMPLE_ACCOUNT.email} or +${SAMPLE_ACCOUNT.phoneCode} ${SAMPLE_ACCOUNT.phone}, password ${SAMPLE_ACCOUNT.password}. Codes that are sent are printed here.
  To chat between two users, sign in as +86 13800138000 in another browser, with the same password.
`)

/** Whether this process runs in the foreground. A terminal stops background processes that read from it. */
const isInForeground = () =>
  !process.stdin.isTTY ||
  process.platform === 'win32' ||
  Boolean(spawnSync('ps', ['-o', 'stat=', '-p', String(process.pid)], { encoding: 'utf8' }).stdout?.includes('+'))

// the development server restarts after each line of input
if (!process.argv.includes('--behind-vite') && isInForeground()) {
  console.log('  Type "help" for commands that simulate other users and server problems.\n')
  createInterface({ input: process.stdin }).on('line', line => sandbox.world.hear(line))
}
