import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { LANGUAGES, type Language } from './translator'

const words = (text: string) => text.trim().split(/\s+/)

/** Groups of texts that may remain untranslated until a screen uses them. */
const OPTIONAL_GROUPS = words(`
  poster productWindow orderConfirm aiOrderList goodsDetailsStore couponWindow goodList loading
  goodsBargainDetails usersGoodsReturn usersReturnList usersCommissionRank usersPromoterOrder usersPromoterList promotionGood
  sharingPackets evaluation usersPromoterRank usersSpreadCode usersPayment memberVip bargain userMoney
  usersGetCoupon usersSpreadMoney usersSpreadUser usersAddress userAddressList userBill cashWithdrawal priceChange
  orderDetail request bindPhone tradeLeads draft help`)
const optionalExcept = (translated: string) => OPTIONAL_GROUPS.filter(group => !words(translated).includes(group))

/** Languages in which other groups are still untranslated. */
const UNTRANSLATED_GROUPS: Partial<Record<Language, string[]>> = {
  ar: words('draft help loading orderDetail'),
  'zh-CN': [],
  'id-ID': words('aiOrderList draft help orderDetail'),
  'ur-PK': optionalExcept('aiOrderList priceChange request bindPhone'),
  'ms-MY': optionalExcept('aiOrderList'),
  'tr-TR': [...OPTIONAL_GROUPS, 'tripList', 'travelProductType'],
}

/**
 * Returns all keys used in the code with one of their files: written out, or built from a group as in `maps.${app}`.
 */
function findUsedKeys() {
  const usedKeys = new Map<string, string>()
  // the table of texts is excluded because it lists keys that must not be used
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(
    file => /\.(ts|vue)$/.test(file) && !/\.test\.ts$|locale\/english\.ts$/.test(file),
  )
  for (const file of sources) {
    const source = readFileSync(`src/${file}`, 'utf8')
    for (const [, key = ''] of source.matchAll(/['"`](\w+(?:\.[\w-]+)+)['"`]/g))
      if (english.has(key)) usedKeys.set(key, file)
    for (const [, made = ''] of source.matchAll(/`(\w+\.[\w.-]*\$\{[^`\n]*)`/g)) {
      const pattern = new RegExp(`^${made.replaceAll('.', '\\.').replace(/\$\{.*\}/, '.+')}$`)
      for (const key of english.keys()) if (pattern.test(key)) usedKeys.set(key, file)
    }
  }
  return usedKeys
}

type Table = Record<string, unknown>
const files = Object.entries(import.meta.glob<Table>('./messages/*/*.json', { eager: true, import: 'default' })).map(
  ([path, table]) => {
    const [, , language, file] = path.split('/')
    return { language, file, table }
  },
)
const entries = (language: string) =>
  files
    .filter(file => file.language === language)
    .flatMap(({ file, table }) => Object.entries(table).map(([key, text]) => ({ key, text, file })))

const english = new Map(entries('en').map(entry => [entry.key, entry]))

/**
 * Returns the parts of a text that translations have to preserve: list structure, icons, placeholders and line breaks.
 */
function getStructure(text: unknown): unknown {
  if (Array.isArray(text)) return text.map(getStructure)
  if (text && typeof text === 'object')
    return Object.fromEntries(
      Object.entries(text).map(([field, value]) => [field, field === 'icon' ? value : getStructure(value)]),
    )
  const placeholders = [...new Set(Array.from(String(text).matchAll(/\{\{?(\w+)\}/g), found => found[1]))].sort()
  return `${placeholders.map(name => `{${name}}`).join('')}${'\\n'.repeat(String(text).split('\n').length - 1)}`
}
const isEmpty = (text: unknown) => typeof text === 'string' && !text.trim()

test('each key is in only one file of a language', () => {
  for (const language of LANGUAGES) {
    const keys = entries(language).map(({ key }) => key)
    expect(
      keys.filter((key, index) => keys.indexOf(key) !== index),
      language,
    ).toEqual([])
  }
})

test('translations have the same structure and placeholders as the English text, and are in the file of the same name', () => {
  const problems: string[] = []
  for (const language of LANGUAGES) {
    for (const { key, text, file } of entries(language)) {
      const source = english.get(key)
      const report = (what: string) => problems.push(`${language} ${key}: ${what}`)
      if (!source) report('no English text has this key')
      else if (source.file !== file) report(`belongs into ${source.file}`)
      else if (isEmpty(text) && !isEmpty(source.text)) report('is empty')
      else if (JSON.stringify(getStructure(text)) !== JSON.stringify(getStructure(source.text)))
        report(`${JSON.stringify(getStructure(text))} in place of ${JSON.stringify(getStructure(source.text))}`)
    }
  }
  expect(problems).toEqual([])
})

test('all texts that the app shows are translated into every language', () => {
  const usedKeys = findUsedKeys()
  const missing = new Map<string, string[]>()
  for (const language of LANGUAGES) {
    const translatedKeys = new Set(entries(language).map(({ key }) => key))
    const optionalGroups = UNTRANSLATED_GROUPS[language] ?? OPTIONAL_GROUPS
    for (const key of english.keys()) {
      if (!translatedKeys.has(key) && (usedKeys.has(key) || !optionalGroups.includes(key.split('.')[0]!)))
        missing.set(key, [...(missing.get(key) ?? []), language])
    }
  }
  expect(
    [...missing].map(
      ([key, languages]) => `${key} (${usedKeys.get(key) ?? 'not shown yet'}) is missing in ${languages.join(' ')}`,
    ),
  ).toEqual([])
})

test.each([
  [
    'an ingredient',
    'ingredientDetail.halalStatusText.halal ingredientDetail.halalStatusText.doubt ingredientDetail.halalStatusText.haram',
  ],
  ['a row of a photographed package', 'scanner.halal scanner.doubt scanner.haram'],
  ['a dish or a restaurant', 'scanner.halal scanner.questionableProduct scanner.nonHalal'],
])('every language has different words for the verdicts on %s', (_, keys) => {
  const verdicts = [...words(keys), 'ingredientDetail.halalStatusText.unknown']
  const ambiguousLanguages = LANGUAGES.filter(language => {
    const texts = new Map(entries(language).map(({ key, text }) => [key, text]))
    return new Set(verdicts.map(key => texts.get(key))).size < verdicts.length
  })
  expect(ambiguousLanguages).toEqual([])
})

/** Names and abbreviations that are identical in all languages. */
const SAME_IN_ALL_LANGUAGES = words(`
  Tesmira X QQ PayPal RedNote ChatGPT Gemini DeepSeek
  BRC IFS OEM ODM D/P ISO CE FDA QS GMP REACH RoHS HACCP`).concat(
  'OEM / ODM',
  'USDA Organic',
  'EU Organic',
  ...words('ISO_22000 ISO_9001 ISO_13485 ISO_14001 FSSC_22000 OHSAS_18001').map(name => name.replace('_', ' ')),
)

test('every text is translated into at least one other language', () => {
  const tables = LANGUAGES.map(language => new Map(entries(language).map(({ key, text }) => [key, text])))
  const untranslated = [...english.values()].filter(
    ({ key, text }) =>
      typeof text === 'string' &&
      /\p{L}/u.test(text) &&
      !SAME_IN_ALL_LANGUAGES.includes(text) &&
      tables.every(table => table.get(key) === text),
  )
  expect(untranslated.map(({ key, text }) => `${key}: ${text}`)).toEqual([])
})
