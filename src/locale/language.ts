import type { StoredValues } from '@/config/stored'
import { platformStorage } from '@/platform/storage'
import { getSystemInfo } from '@/platform/system'
import { LANGUAGES, translator, type Language } from './translator'

export type TextDirection = 'ltr' | 'rtl'
export interface LanguageOption {
  value: Language
  label: string
  direction: TextDirection
}

const RIGHT_TO_LEFT_LANGUAGES = ['ar', 'ur', 'fa', 'ps', 'he', 'iw', 'yi', 'ku', 'sd', 'ks', 'ug', 'dv', 'syr', 'prs']

const getSubtag = (code: string) => code.split('-')[0]!

export const getDirection = (language: string): TextDirection =>
  RIGHT_TO_LEFT_LANGUAGES.includes(getSubtag(language)) ? 'rtl' : 'ltr'

/**
 * Returns the locale for formatting dates and numbers, with the Gregorian calendar and Latin digits in all languages.
 */
export const toFormatLocale = (language: string) => `${language}-u-ca-gregory-nu-latn`

/** Names in the language lists, in display order. */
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
const LANGUAGE_OPTIONS = (Object.keys(LABELS) as Language[]).map((value): LanguageOption => ({
  value,
  label: LABELS[value],
  direction: getDirection(value),
}))

/** Names of languages in the language itself, by primary subtag. */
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

const getStored = <K extends 'locale' | 'platformLocale' | 'SHOW_NATIVE_LANG'>(key: K) =>
  platformStorage.get(key) as StoredValues[K] | ''

/** The phone's language in lower case; empty if unknown. @public */
export const getMobileSystemLanguage = () => getSystemInfo().language.toLowerCase()

const isChinesePhone = () => getMobileSystemLanguage().startsWith('zh')

const findLanguage = (locale: string) =>
  LANGUAGES.find(code => code === locale) ??
  (locale ? LANGUAGES.find(code => code.startsWith(getSubtag(locale))) : undefined)

/** Returns the selected language, otherwise the phone's language, otherwise English. */
export function detectAppLanguage(): Language {
  const selected = LANGUAGES.find(code => code === getStored('locale'))
  const language = selected ?? findLanguage(getMobileSystemLanguage()) ?? findLanguage(navigator.language ?? '')
  if (!language) console.warn('[Lang] No language matched, using default:', 'en')
  return language ?? 'en'
}

/** Returns the languages that the user can select: only Chinese and English if the phone's language is Chinese. */
export const getLanguageOptions = (): LanguageOption[] =>
  isChinesePhone()
    ? LANGUAGE_OPTIONS.filter(({ value }) => value === 'en' || value.startsWith('zh'))
    : [...LANGUAGE_OPTIONS]

/** Returns the code of the app's language in lower case, such as "zh-cn". @public */
export const getCurrentLanguage = () => translator.locale.toLowerCase()
export const getCurrentLanguageName = () => LABELS[translator.locale]

/**
 * Returns a language's own name, such as "Português" for "pt-BR", or the code without its region if the name is
 * unknown.
 */
export function getLanguageNameByPrefix(code?: string): string {
  const prefix = getSubtag((code ?? '').toLowerCase())
  return prefix ? (OWN_NAMES[prefix] ?? prefix) : 'Unknown'
}

/**
 * Returns the phone's language by its own name, such as "Français"; some names are Chinese if the app is in Chinese.
 * Not used by the app.
 */
export function getSystemLanguageName(): string {
  const systemLanguage = getMobileSystemLanguage()
  const chineseNames = { ms: '马来语', fa: '波斯语', pt: '葡萄牙语', bn: '孟加拉语', hi: '印地语', tr: undefined }
  const names = { ...OWN_NAMES, ...(translator.locale.startsWith('zh') && chineseNames) }
  return (
    Object.entries(names).find(([prefix, name]) => name && systemLanguage.startsWith(prefix))?.[1] ??
    (systemLanguage || 'Unknown')
  )
}

/** Whether local names are shown next to translated ones. Off if the app is in Chinese or the user has disabled it. */
export function isShowNativeLang(): boolean {
  if (getStored('platformLocale').startsWith('zh')) return false
  const flag: unknown = getStored('SHOW_NATIVE_LANG')
  return flag === '' || flag === null || Boolean(flag)
}

/** Whether the settings offer to hide local names: not if the language of the phone or the app is Chinese. */
export const isShowNativeLangSwitch = () => !isChinesePhone() && !translator.locale.startsWith('zh')
