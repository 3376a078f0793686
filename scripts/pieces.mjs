// npm run pieces [WORD]: lists the shared components, each with its description and a screen that uses it.
// With a search word such as "price", it also finds functions.
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'
import { root } from './setup.mjs'

const files = readdirSync(join(root, 'src'), { recursive: true })
  .map(file => file.replaceAll('\\', '/'))
  .filter(file => /\.(vue|ts)$/.test(file) && !/(\.test|\.d)\.ts$/.test(file))
const source = new Map(files.map(file => [file, readFileSync(join(root, 'src', file), 'utf8')]))

const findSource = path => [path, `${path}.ts`, `${path}/index.ts`].find(file => source.has(file))
/** The files that import each file, nearest first. */
const importers = new Map(files.map(file => [file, []]))
for (const [file, text] of source) {
  for (const [, from] of text.matchAll(/(?:from|import\() ?'((?:@|\.\.?)\/[^']+)'/g)) {
    importers
      .get(
        findSource(from.startsWith('@') ? from.slice(2) : normalize(join(dirname(file), from)).replaceAll('\\', '/')),
      )
      ?.push(file)
  }
}

/** Returns the nearest screen that uses a component or function. */
function findScreen(file, name) {
  const users = importers
    .get(file)
    .filter(
      importer =>
        name.endsWith('.vue') ||
        new RegExp(`(?<![\\w$])${name.replace('$', '\\$')}(?![\\w$])`).test(source.get(importer)),
    )
  if (!users.length) return 'not used by a screen'
  const seen = new Set(users)
  for (const file of seen) {
    if (/^pages\/.*\/[a-z]\w*\.vue$/.test(file)) return `/${file.replace('.vue', '')}`
    importers.get(file).forEach(importer => seen.add(importer))
  }
}

const toSentence = comment => comment.replace(/^\*|\s*\n( \*)?\s*/g, ' ').trim()
const pieces = files.flatMap(file => {
  const text = source.get(file)
  if (file.startsWith('components/') && file.endsWith('.vue')) {
    // the comment above the props, or at the top of a file without a script
    const [, comment] =
      /^\/\*\*([\s\S]*?)\*\//m.exec(
        text.slice(text.search(/<script\s+setup/)).split(/^.*define(?:Props|Model)\W/m)[0],
      ) ??
      /^<!--([\s\S]*?)-->/.exec(text) ??
      []
    return { name: file.slice('components/'.length), file, description: comment && toSentence(comment) }
  }
  if (file.startsWith('pages/')) return []
  return [...text.matchAll(/^\/\*\*((?:(?!\*\/)[\s\S])*)\*\/\nexport (?:const|(?:async )?function) ([\w$]+)/gm)].map(
    ([, comment, name]) => ({
      name,
      file,
      description: toSentence(comment),
    }),
  )
})

const undescribed = pieces.filter(({ description }) => !description)
if (process.argv[2] === '--check') {
  if (undescribed.length)
    console.error(
      `Say what they are, in a comment before all else:\n${undescribed.map(({ file }) => `  src/${file}`).join('\n')}`,
    )
  process.exit(undescribed.length ? 1 : 0)
}
const searchTerm = process.argv.slice(2).join(' ').toLowerCase()
const isShown = name => searchTerm || /^use[A-Z]|\.vue$/.test(name)
for (const { name, file, description } of pieces) {
  if (!isShown(name) || !`${name} ${description}`.toLowerCase().includes(searchTerm)) continue
  console.log(
    `\n${name}${name.endsWith('.vue') ? '' : `  (src/${file})`}\n  ${description}\n  ${findScreen(file, name) ?? 'every screen'}`,
  )
}
