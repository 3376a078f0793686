import { shallowRef } from 'vue'
import { englishMessages, type ListKey, type MessageList, type TextGroup, type TextKey } from './english'

/** The texts and lists of one message file, by key. */
export type MessageTable = Record<string, unknown>
/** Values for the placeholders of a text, such as `{count}`. */
export type MessageValues = Record<string, string | number | undefined>

/** Supported languages, in the order in which the phone's language is compared with them. */
export const LANGUAGES = [
  'en',
  'ar',
  'ru',
  'de',
  'zh-CN',
  'id-ID',
  'ur-PK',
  'fr-FR',
  'ms-MY',
  'fa-IR',
  'pt-BR',
  'bn-BD',
  'hi-IN',
  'tr-TR',
  'zh-Hant',
] as const
export type Language = (typeof LANGUAGES)[number]

const messageFiles = import.meta.glob<readonly MessageTable[]>(['./messages/*/index.ts'], { import: 'default' })

/** Loads the texts of a language, which are bundled into one chunk (see vite.config.ts). */
const loadTables = async (language: Language): Promise<readonly MessageTable[]> =>
  language === 'en' ? englishMessages : messageFiles[`./messages/${language}/index.ts`]!()

const current = shallowRef<{ locale: Language; tables: readonly MessageTable[] }>({
  locale: 'en',
  tables: englishMessages,
})
let requestedLocale: Language = 'en'

/** Finds a text or list by its key, or a list item by a key such as `scanGuide.step2.tips[0].text`. */
function findMessage(tables: readonly MessageTable[], key: string): unknown {
  const table = tables.find(group => Object.hasOwn(group, key))
  if (table) return table[key]
  const [, list, index, field] = /^(.+)\[(\d+)\](?:\.(\w+))?$/.exec(key) ?? []
  const items = list && findMessage(tables, list)
  const item = Array.isArray(items) ? items[Number(index)] : undefined
  return field ? (item as MessageTable | undefined)?.[field] : item
}

const insertValues = (text: string, values: MessageValues) =>
  text.replace(/\{\{(\w+)\}\}|\{(\w+)\}/g, (_, double: string, single: string) =>
    String(values[double ?? single] ?? ''),
  )

/** Returns the text or list in the current language, otherwise in English, otherwise the key. */
export function getMessage(key: string, values?: MessageValues): unknown {
  const message = findMessage(current.value.tables, key) ?? findMessage(englishMessages, key)
  if (message === undefined) return key
  return typeof message === 'string' && values ? insertValues(message, values) : message
}

export const translator = {
  get locale() {
    return current.value.locale
  },
  /** Resolves when the language is loaded. If loading fails, throws and keeps the previous language. */
  async setLocale(locale: Language) {
    requestedLocale = locale
    const tables = await loadTables(locale)
    if (requestedLocale === locale) current.value = { locale, tables }
  },
  t: (key: TextKey, values?: MessageValues) => getMessage(key, values) as string,
  list: <K extends ListKey>(key: K) => getMessage(key) as MessageList<K>,
}

export const { t } = translator

/** Returns the text for a value, such as a status from the server, or undefined if the group has no text for it. */
export function translateValue(group: TextGroup, value = '') {
  const key = `${group}.${value}`
  const text = getMessage(key)
  return text === key ? undefined : (text as string)
}
