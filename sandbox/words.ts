/*
 * Looks up the app's own texts, merging a language's JSON files on first use and keeping them, so
 * later edits need a restart.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'

const tables = new Map<string, Record<string, unknown>>()

function getTexts(language: string) {
  const folder = new URL(`../src/locale/messages/${language}/`, import.meta.url)
  if (!tables.has(language)) {
    // Unknown languages get an empty table, so their texts fall back to English.
    const files =
      /^[\w-]+$/.test(language) && existsSync(folder) ? readdirSync(folder).filter(file => file.endsWith('.json')) : []
    tables.set(
      language,
      Object.assign({}, ...files.map(file => JSON.parse(readFileSync(new URL(file, folder), 'utf8')) as object)),
    )
  }
  return tables.get(language)!
}

/** Returns a text of the app in the user's language. */
export const getAppText = (key: string, language: string) =>
  String(getTexts(language)[key] ?? getTexts('en')[key] ?? key)
