// Checks the size of the package: the files loaded at startup, and each language, both compressed.
import { readdirSync, readFileSync } from 'node:fs'
import { brotliCompressSync } from 'node:zlib'

const assets = 'dist/assets'
const files = readdirSync(assets)
const weigh = name => brotliCompressSync(readFileSync(`${assets}/${name}`)).length / 1024

/** The files that the page loads first. */
const page = readFileSync('dist/index.html', 'utf8')
const atStart = files.filter(name => page.includes(name))
const total = (ending, skip = /^messages-/) => atStart.filter(name => name.endsWith(ending) && !skip.test(name)).reduce((sum, name) => sum + weigh(name), 0)

const limits = [
  ['script at the start, message tables aside', total('.js'), 80],
  ['styles at the start', total('.css'), 10],
  ...files.filter(name => /^messages-.*\.js$/.test(name)).map(name => [name.replace(/-.{8}\.js$/, ''), weigh(name), 60]),
]
let over = 0
for (const [what, size, limit] of limits) {
  const tooMuch = size > limit
  over += tooMuch
  console.log(`${tooMuch ? 'TOO MUCH' : 'ok      '} ${size.toFixed(1).padStart(6)} of ${limit} KiB  ${what}`)
}
process.exit(over ? 1 : 0)
