// npm test: every gate, side by side. The same on a desk and in CI.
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
  gate('style lint', 'stylelint', ['src/**/*.{css,vue}']),
  gate('unit tests', 'vitest', ['run', '--reporter=dot', '--reporter=json', `--outputFile.json=${results.unit}`]),
])

const read = (file, count) => {
  try {
    return count(JSON.parse(readFileSync(file, 'utf8')))
  } catch {
    return [0, 0]
  }
}
const unit = read(results.unit, report => [report.numPassedTests, report.numFailedTests])
const walked = read(results.journeys, ({ stats }) => [stats.expected + stats.flaky, stats.unexpected])
console.log(`\n${failed.length ? `Failed: ${failed.join(', ')}` : 'Everything passed'} after ${((Date.now() - started) / 1000).toFixed(0)} s`)
console.log(`${unit[0] + walked[0]} passed, ${unit[1] + walked[1]} failed`)
process.exit(failed.length ? 1 : 0)
