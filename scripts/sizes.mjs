// Checks the size of the package: the files loaded at startup, and each language, both compressed.
import { readdirSync, readFileSync } from 'node:fs'
import { brotliCompressSync } from 'node:zlib'

const assets = 'dist/assets'
const files = readdirSync(assets)
const getCompressedKiB = name => brotliCompressSync(readFileSync(`${assets}/${name}`)).length / 1024

/** The files that the page loads first. */
const page = readFileSync('dist/index.html', 'utf8')
const atStart = files.filter(name => page.includes(name))
const getStartTotal = (ending, skip = /^messages-/) =>
  atStart
    .filter(name => name.endsWith(ending) && !skip.test(name))
    .reduce((sum, name) => sum + getCompressedKiB(name), 0)

const limits = [
  ['script at the start, message tables aside', getStartTotal('.js'), 80],
  ['styles at the start', getStartTotal('.css'), 10],
  ...files
    .filter(name => /^messages-.*\.js$/.test(name))
    .map(name => [name.replace(/-.{8}\.js$/, ''), getCompressedKiB(name), 60]),
]
let exceededCount = 0
for (const [description, size, limit] of limits) {
  const isTooLarge = size > limit
  exceededCount += isTooLarge
  console.log(`${isTooLarge ? 'TOO MUCH' : 'ok      '} ${size.toFixed(1).padStart(6)} of ${limit} KiB  ${description}`)
}
process.exit(exceededCount ? 1 : 0)
