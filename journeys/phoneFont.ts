import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { BrowserContext } from '@playwright/test'

const { resolve } = createRequire(import.meta.url)

function face(font: string, part: string) {
  const file = (path: string) => readFileSync(resolve(`@fontsource-variable/${font}/${path}`))
  const letters = (JSON.parse(file('unicode.json').toString()) as Record<string, string>)[part]
  // from within the sheet it is there before the first picture, so that nothing moves afterwards
  const source = `data:font/woff2;base64,${file(`files/${font}-${part}-wght-normal.woff2`).toString('base64')}`
  return `@font-face { font-family: Phone; font-weight: 100 900; src: url(${source}); unicode-range: ${letters} }`
}

const sheet = [
  ...['latin', 'latin-ext', 'cyrillic'].map(part => face('roboto', part)),
  face('noto-sans-arabic', 'arabic'),
  'body { font-family: Phone, system-ui, sans-serif }',
].join('\n')

/** Draws as phones do, with letters of the same width on every machine. */
export const usePhoneFont = (context: BrowserContext) =>
  context.addInitScript(styles => {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(styles)
    document.adoptedStyleSheets = [...document.adoptedStyleSheets, sheet]
  }, sheet)
