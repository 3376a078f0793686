// Setup steps shared by all commands. Uses only Node's own modules, because no packages are installed yet.
import { spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))
process.chdir(root)

const bin = join(root, 'node_modules', '.bin')
const env = { ...process.env, PATH: `${bin}${delimiter}${process.env.PATH}` }
const shell = process.platform === 'win32'

/** Runs a command and waits for it; if it fails, this process exits too. */
export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell, ...options, env: { ...env, ...options.env } })
  if (status !== 0) process.exit(status ?? 1)
}

/** Runs a command in parallel; resolves with its output and whether it succeeded. */
export const runInParallel = (command, args, options = {}) =>
  new Promise(resolve => {
    const child = spawn(command, args, {
      shell,
      stdio: ['ignore', 'pipe', 'pipe'],
      ...options,
      env: { ...env, ...options.env },
    })
    let output = ''
    child.stdout.on('data', data => (output += data))
    child.stderr.on('data', data => (output += data))
    child.on('error', error => resolve({ ok: false, output: String(error) }))
    child.on('close', code => resolve({ ok: code === 0, output }))
  })

/** Installs the packages if the lock file has changed since the last installation. */
export function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Tesmira needs Node 20.19 or newer; this is ${process.versions.node}.`)
    process.exit(1)
  }
  const stamp = join(root, 'node_modules', '.installed-from')
  const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return
  console.log('Installing packages …')
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])
  mkdirSync('node_modules', { recursive: true })
  writeFileSync(stamp, lock)
}

const onPath = name =>
  (env.PATH ?? '')
    .split(delimiter)
    .map(folder => join(folder, name))
    .find(existsSync)

export const installedChromium = () =>
  process.env.CHROMIUM ||
  ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome']
    .map(onPath)
    .find(Boolean) ||
  [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  ].find(existsSync)

/**
 * Returns the path of a Chromium for the journeys: an installed one, otherwise Debian's package, otherwise undefined
 * for Playwright's own. Headless versions are preferred because they are a third faster.
 */
export function findChromium() {
  if (installedChromium()) return installedChromium()
  if (onPath('apt-get')) {
    const asRoot = process.getuid?.() === 0 ? [] : onPath('sudo') ? ['sudo', '-n'] : undefined
    if (asRoot) {
      console.log('Installing Chromium …')
      const apt = args => {
        const [command, ...rest] = [...asRoot, 'apt-get', ...args]
        return (
          spawnSync(command, rest, { stdio: 'ignore', env: { ...env, DEBIAN_FRONTEND: 'noninteractive' } }).status === 0
        )
      }
      apt(['update'])
      apt(['install', '-y', '--no-install-recommends', 'chromium-headless-shell']) ||
        apt(['install', '-y', '--no-install-recommends', 'chromium'])
      if (installedChromium()) return installedChromium()
    }
  }
  run('playwright', ['install', 'chromium'])
}
