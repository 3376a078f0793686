// npm test: runs all checks in parallel, both locally and in CI.
import { readFileSync, rmSync } from 'node:fs'
import { findChromium, installPackages, runInParallel } from './setup.mjs'

installPackages()
const chromium = findChromium()
const started = Date.now()
const results = { unit: '.cache/unit.json', journeys: '.cache/journeys.json' }
for (const file of Object.values(results)) rmSync(file, { force: true })

const failed = []
async function runCheck(name, command, args, env) {
  const startedAt = Date.now()
  const { ok, output } = await runInParallel(command, args, { env })
  console.log(`${ok ? '✓' : '✗'} ${name} (${((Date.now() - startedAt) / 1000).toFixed(1)} s)`)
  if (!ok) {
    failed.push(name)
    console.log(output.trimEnd().replace(/^/gm, '    '))
  }
  return ok
}

async function buildAndRunJourneys() {
  if (!(await runCheck('build', 'vite', ['build', '--logLevel', 'warn']))) return
  await Promise.all([
    runCheck('package size', 'node', ['scripts/sizes.mjs']),
    runCheck('journeys', 'playwright', ['test', ...process.argv.slice(2)], {
      CHROMIUM: chromium ?? '',
      PLAYWRIGHT_JSON_OUTPUT_NAME: results.journeys,
    }),
  ])
}

await Promise.all([
  buildAndRunJourneys(),
  runCheck('types', 'vue-tsc', ['--noEmit']),
  runCheck('lint', 'eslint', ['.']),
  runCheck('form', 'prettier', ['--check', '.', '--log-level', 'warn']),
  runCheck('style lint', 'stylelint', ['src/**/*.{css,vue}']),
  runCheck('nothing unused', 'knip', ['--include', 'files,exports,types']),
  runCheck('every piece says what it is', 'node', ['scripts/pieces.mjs', '--check']),
  runCheck('unit tests', 'vitest', ['run', '--reporter=dot', '--reporter=json', `--outputFile.json=${results.unit}`]),
])

const readReport = (file, summarize) => {
  try {
    return summarize(JSON.parse(readFileSync(file, 'utf8')))
  } catch {
    return {}
  }
}
const getSpecs = suite => [...(suite.specs ?? []), ...(suite.suites ?? []).flatMap(getSpecs)]
const unit = readReport(results.unit, report => ({ passed: report.numPassedTests, failed: report.numFailedTests }))
const journeys = readReport(results.journeys, report => ({
  passed: report.stats.expected + report.stats.flaky,
  failed: report.stats.unexpected,
  flaky: getSpecs(report).filter(({ tests }) => tests.some(({ status }) => status === 'flaky')),
}))
for (const { file, line, title } of journeys.flaky ?? [])
  console.log(`! passed only at the second try: ${file}:${line} ${title}`)
console.log(
  `\n${failed.length ? `Failed: ${failed.join(', ')}` : 'Everything passed'} after ${((Date.now() - started) / 1000).toFixed(0)} s`,
)
const getTotal = key => (unit[key] ?? 0) + (journeys[key] ?? 0)
console.log(`${getTotal('passed')} passed, ${getTotal('failed')} failed`)
process.exit(failed.length ? 1 : 0)
