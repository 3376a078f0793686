import { spawnSync } from 'node:child_process'
import { createInterface } from 'node:readline'
import { SAMPLE } from './people'
import { Sandbox } from './sandbox'

const wanted = Number(process.env.PORT ?? 5180)
const start = (port: number) => new Sandbox(line => console.log(`  [sandbox] ${line}`)).start(port)

const sandbox = await start(wanted).catch((error: NodeJS.ErrnoException) => {
  // only fail if the port was explicitly requested
  if (error.code !== 'EADDRINUSE' || process.env.PORT) throw error
  return start(0)
})
// benchmarks start with a signed-in user
if (process.env.SANDBOX_TOKEN) sandbox.world.tokens.set(process.env.SANDBOX_TOKEN, 1)
// in development, Vite serves the app and prints its URL
const places = process.argv.includes('--behind-vite')
  ? ''
  : `
  Tesmira runs at ${sandbox.url}
  In a frame of a phone's size: ${sandbox.url}/static/html/`
console.log(`${places}
  Sign in as ${SAMPLE.email} or +${SAMPLE.phoneCode} ${SAMPLE.phone}, password ${SAMPLE.password}. Codes that are sent are printed here.
  In another browser, +86 13800138000 is somebody to write to, with the same password.
`)

/** Whether the process runs in the foreground: a terminal stops background processes that read from it. */
const isInFront = () =>
  !process.stdin.isTTY || process.platform === 'win32' || Boolean(spawnSync('ps', ['-o', 'stat=', '-p', String(process.pid)], { encoding: 'utf8' }).stdout?.includes('+'))

// the development server restarts after each line of input
if (!process.argv.includes('--behind-vite') && isInFront()) {
  console.log('  What other people decide, and what goes wrong, happens on a word that is typed here; "help" tells which there are.\n')
  createInterface({ input: process.stdin }).on('line', line => sandbox.world.hear(line))
}
