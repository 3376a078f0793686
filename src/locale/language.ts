import type { StoredValues } from '@/config/stored'
import { platformStorage } from '@/platform/storage'
import { getSystemInfo } from '@/platform/system'
import { LANGUAGES, translator, type Language } from './translator'

export type Direction = 'ltr' | 'rtl'
export interface LanguageOption {
  value: Language
  label: string
  direction: Direction
}

const RIGHT_TO_LEFT = ['ar', 'ur', 'fa', 'ps', 'he', 'iw', 'yi', 'ku', 'sd', 'ks', 'ug', 'dv', 'syr', 'prs']

const subtag = (code: string) => code.split('-')[0]!

export const getDirection = (language: string): Direction => (RIGHT_TO_LEFT.includes(subtag(language)) ? 'rtl' : 'ltr')

/** A language for dates and numbers: the same calendar and the same digits in all of them. */
export const toDateLocale = (language: string) => `${language}-u-ca-gregory-nu-latn`

/** What the language lists show, in their order. */
const LABELS: Record<Language, string> = {
  en: 'English',
  ar: 'العربية',
  'id-ID': 'Indonesia',
  'ur-PK': 'اُردُو',
  'fr-FR': 'Français',
  'tr-TR': 'Türkçe',
  'ms-MY': 'Melayu',
  'fa-IR': 'Persian',
  'bn-BD': 'বাংলা',
  'zh-CN': '中文',
  ru: 'Русский',
  de: 'Deutsch',
  'zh-Hant': '中文繁体',
  'pt-BR': 'Português',
  'hi-IN': 'हिंदी',
}
const OPTIONS = (Object.keys(LABELS) as Language[]).map((value): LanguageOption => ({ value, label: LABELS[value], direction: getDirection(value) }))

/** Languages by their primary subtag, each in its own words. */
const OWN_NAMES: Record<string, string> = {
  en: 'English',
  zh: '中文',
  ar: 'العربية',
  id: 'Bahasa Indonesia',
  ur: 'اُردُو',
  fr: 'Français',
  ms: 'Melayu',
  ru: 'Русский',
  de: 'Deutsch',
  pt: 'Português',
  hi: 'हिन्दी',
  bn: 'বাংলা',
  tr: 'Türkçe',
  fa: 'فارسی',
}

const stored = <K extends 'locale' | 'platformLocale' | 'SHOW_NATIVE_LANG'>(key: K) => platformStorage.get(key) as StoredValues[K] | ''

/** The phone's own language in lower case; empty when it does not tell. @public */
export const getMobileSystemLanguage = () => getSystemInfo().language.toLowerCase()

const isChinesePhone = () => getMobileSystemLanguage().startsWith('zh')

const match = (text: string) => LANGUAGES.find(code => code === text) ?? (text ? LANGUAGES.find(code => code.startsWith(subtag(text))) : undefined)

/** The language that the user chose, else the phone's, else English. */
export function detectAppLanguage(): Language {
  const chosen = LANGUAGES.find(code => code === stored('locale'))
  const language = chosen ?? match(getMobileSystemLanguage()) ?? match(navigator.language ?? '')
  if (!language) console.warn('[Lang] No language matched, using default:', 'en')
  return language ?? 'en'
}

/** What the user can choose from. A Chinese phone offers Chinese and English alone. */
export const getLanguageOptions = (): LanguageOption[] => (isChinesePhone() ? OPTIONS.filter(({ value }) => value === 'en' || value.startsWith('zh')) : [...OPTIONS])

/** @public */
export const getCurrentLanguage = () => translator.locale.toLowerCase()
export const getCurrentLanguageName = () => LABELS[translator.locale]

/** "pt-BR" gives "Português"; a language without a name here gives its code. */
export function getLanguageNameByPrefix(code?: string): string {
  const prefix = subtag((code ?? '').toLowerCase())
  return prefix ? (OWN_NAMES[prefix] ?? prefix) : 'Unknown'
}

/** The phone's language by name, as reviews call it. */
export function getSystemLanguageName(): string {
  const system = getMobileSystemLanguage()
  const inChinese = { ms: '马来语', fa: '波斯语', pt: '葡萄牙语', bn: '孟加拉语', hi: '印地语', tr: undefined }
  const names = { ...OWN_NAMES, ...(translator.locale.startsWith('zh') && inChinese) }
  return Object.entries(names).find(([prefix, name]) => name && system.startsWith(prefix))?.[1] ?? (system || 'Unknown')
}

/** Local names stand beside translated ones, unless the user turned them off or reads Chinese. */
export function isShowNativeLang(): boolean {
  if (stored('platformLocale').startsWith('zh')) return false
  const flag: unknown = stored('SHOW_NATIVE_LANG')
  return flag === '' || flag === null || Boolean(flag)
}

export const isShowNativeLangSwitch = () => !isChinesePhone()
