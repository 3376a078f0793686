// npm test: runs all checks in parallel, both locally and in CI.
import { readFileSync, rmSync } from 'node:fs'
import { findChromium, installPackages, runBeside } from './setup.mjs'

installPackages()
const chromium = findChromium()
const started = Date.now()
const results = { unit: '.cache/unit.json', journeys: '.cache/journeys.json' }
for (const file of Object.values(results)) rmSync(file, { force: true })

const failed = []
async function gate(name, command, args, env) {
  const from = Date.now()
  const { ok, output } = await runBeside(command, args, { env })
  console.log(`${ok ? '✓' : '✗'} ${name} (${((Date.now() - from) / 1000).toFixed(1)} s)`)
  if (!ok) {
    failed.push(name)
    console.log(output.trimEnd().replace(/^/gm, '    '))
  }
  return ok
}

async function journeys() {
  if (!(await gate('build', 'vite', ['build', '--logLevel', 'warn']))) return
  await Promise.all([
    gate('package size', 'node', ['scripts/sizes.mjs']),
    gate('journeys', 'playwright', ['test', ...process.argv.slice(2)], { CHROMIUM: chromium ?? '', PLAYWRIGHT_JSON_OUTPUT_NAME: results.journeys }),
  ])
}

await Promise.all([
  journeys(),
  gate('types', 'vue-tsc', ['--noEmit']),
  gate('lint', 'eslint', ['.']),
  gate('form', 'prettier', ['--check', '.', '--log-level', 'warn']),
  gate('style lint', 'stylelint', ['src/**/*.{css,vue}']),
  gate('nothing unused', 'knip', ['--include', 'files,exports,types']),
  gate('every piece says what it is', 'node', ['scripts/pieces.mjs', '--check']),
  gate('unit tests', 'vitest', ['run', '--reporter=dot', '--reporter=json', `--outputFile.json=${results.unit}`]),
])

const read = (file, count) => {
  try {
    return count(JSON.parse(readFileSync(file, 'utf8')))
  } catch {
    return {}
  }
}
const specs = suite => [...(suite.specs ?? []), ...(suite.suites ?? []).flatMap(specs)]
const unit = read(results.unit, report => ({ passed: report.numPassedTests, failed: report.numFailedTests }))
const walked = read(results.journeys, report => ({
  passed: report.stats.expected + report.stats.flaky,
  failed: report.stats.unexpected,
  shaky: specs(report).filter(({ tests }) => tests.some(({ status }) => status === 'flaky')),
}))
for (const { file, line, title } of walked.shaky ?? []) console.log(`! passed only at the second try: ${file}:${line} ${title}`)
console.log(`\n${failed.length ? `Failed: ${failed.join(', ')}` : 'Everything passed'} after ${((Date.now() - started) / 1000).toFixed(0)} s`)
const sum = what => (unit[what] ?? 0) + (walked[what] ?? 0)
console.log(`${sum('passed')} passed, ${sum('failed')} failed`)
process.exit(failed.length ? 1 : 0)
