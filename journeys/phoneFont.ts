import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { BrowserContext } from '@playwright/test'

const { resolve } = createRequire(import.meta.url)

function createFontFace(font: string, subset: string) {
  const readFontFile = (path: string) => readFileSync(resolve(`@fontsource-variable/${font}/${path}`))
  const unicodeRange = (JSON.parse(readFontFile('unicode.json').toString()) as Record<string, string>)[subset]
  // embedded in the style sheet, so that the font is available before the first frame and nothing moves afterwards
  const source = `data:font/woff2;base64,${readFontFile(`files/${font}-${subset}-wght-normal.woff2`).toString('base64')}`
  return `@font-face { font-family: Phone; font-weight: 100 900; src: url(${source}); unicode-range: ${unicodeRange} }`
}

const fontStyles = [
  ...['latin', 'latin-ext', 'cyrillic'].map(subset => createFontFace('roboto', subset)),
  createFontFace('noto-sans-arabic', 'arabic'),
  'body { font-family: Phone, system-ui, sans-serif }',
].join('\n')

/** Uses the font of phones, so that text has the same width on every machine. */
export const addPhoneFont = (context: BrowserContext) =>
  context.addInitScript(styles => {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(styles)
    document.adoptedStyleSheets = [...document.adoptedStyleSheets, sheet]
  }, fontStyles)
