// npm run pieces [WORD]: lists the shared components, each with its description and a screen that uses it.
// With a search word such as "price", it also finds functions.
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'
import { root } from './setup.mjs'

const files = readdirSync(join(root, 'src'), { recursive: true })
  .map(file => file.replaceAll('\\', '/'))
  .filter(file => /\.(vue|ts)$/.test(file) && !/(\.test|\.d)\.ts$/.test(file))
const source = new Map(files.map(file => [file, readFileSync(join(root, 'src', file), 'utf8')]))

const full = path => [path, `${path}.ts`, `${path}/index.ts`].find(file => source.has(file))
/** The files that import each file, nearest first. */
const users = new Map(files.map(file => [file, []]))
for (const [file, text] of source) {
  for (const [, from] of text.matchAll(/(?:from|import\() ?'((?:@|\.\.?)\/[^']+)'/g)) {
    users.get(full(from.startsWith('@') ? from.slice(2) : normalize(join(dirname(file), from)).replaceAll('\\', '/')))?.push(file)
  }
}

/** Returns the nearest screen that uses a component. */
function screenOf(piece) {
  const seen = new Set([piece])
  for (const file of seen) {
    if (/^pages\/.*\/[a-z]\w*\.vue$/.test(file)) return `/${file.replace('.vue', '')}`
    users.get(file).forEach(user => seen.add(user))
  }
}

const sentence = comment => comment.replace(/^\*|\s*\n( \*)?\s*/g, ' ').trim()
const pieces = files.flatMap(file => {
  const text = source.get(file)
  if (file.startsWith('components/') && file.endsWith('.vue')) {
    // the comment above the props, or at the top of a file without a script
    const [, said] = /^\/\*\*([\s\S]*?)\*\//m.exec(text.slice(text.indexOf('<script setup')).split(/^.*define(?:Props|Model)\W/m)[0]) ?? /^<!--([\s\S]*?)-->/.exec(text) ?? []
    return { name: file.slice('components/'.length), file, says: said && sentence(said) }
  }
  if (file.startsWith('pages/')) return []
  return [...text.matchAll(/^\/\*\*((?:(?!\*\/)[\s\S])*)\*\/\nexport (?:const|(?:async )?function) ([\w$]+)/gm)].map(([, said, name]) => ({ name, file, says: sentence(said) }))
})

const silent = pieces.filter(({ says }) => !says)
if (process.argv[2] === '--check') {
  if (silent.length) console.error(`Say what they are, in a comment before all else:\n${silent.map(({ file }) => `  src/${file}`).join('\n')}`)
  process.exit(silent.length ? 1 : 0)
}
const word = process.argv.slice(2).join(' ').toLowerCase()
const isShown = name => word || /^use[A-Z]|\.vue$/.test(name)
for (const { name, file, says } of pieces) {
  if (!isShown(name) || !`${name} ${says}`.toLowerCase().includes(word)) continue
  console.log(`\n${name}${name.endsWith('.vue') ? '' : `  (src/${file})`}\n  ${says}\n  ${screenOf(file) ?? 'every screen'}`)
}
