import { beforeEach, expect, test, vi } from 'vitest'
import { platformStorage } from '@/platform/storage'
import { getSystemInfo } from '@/platform/system'
import {
  detectAppLanguage,
  getDirection,
  getLanguageNameByPrefix,
  getLanguageOptions,
  getSystemLanguageName,
  isShowNativeLang,
  isShowNativeLangSwitch,
} from './language'
import { translator } from './translator'

vi.mock('@/platform/system', () => ({ getSystemInfo: vi.fn(), isNativeApp: false }))
const phone = (language: string) =>
  vi.mocked(getSystemInfo).mockReturnValue({ language } as ReturnType<typeof getSystemInfo>)

beforeEach(() => {
  vi.stubGlobal('navigator', { language: '' })
  for (const key of ['locale', 'platformLocale', 'SHOW_NATIVE_LANG'] as const) platformStorage.remove(key)
})

test.each([
  { stored: 'fr-FR', system: 'de-DE', language: 'fr-FR' },
  { stored: 'zh-cn', system: 'zh-TW', language: 'zh-CN' },
  { stored: 'xx', system: 'en-GB', language: 'en' },
  { system: 'pt-PT', language: 'pt-BR' },
  { system: 'zh-Hant-TW', language: 'zh-CN' },
  { system: 'ar-SA', language: 'ar' },
  { system: '', browser: 'zh-Hant', language: 'zh-Hant' },
  { system: 'es-ES', browser: 'tr', language: 'tr-TR' },
])('chosen $stored, phone $system, browser $browser: $language', ({ stored = '', system, browser = '', language }) => {
  platformStorage.set('locale', stored)
  phone(system)
  vi.stubGlobal('navigator', { language: browser })
  expect(detectAppLanguage()).toBe(language)
  expect(platformStorage.get('locale')).toBe(stored)
})

test('the default language is English', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  phone('es-ES')
  expect(detectAppLanguage()).toBe('en')
  expect(warn).toHaveBeenCalledOnce()
})

test('the text direction depends on the whole subtag', () => {
  const codes = ['ar', 'ar-SA', 'fa-IR', 'ur-PK', 'syr', 'en', 'arn', 'zh-Hant']
  expect(codes.filter(code => getDirection(code) === 'rtl')).toEqual(['ar', 'ar-SA', 'fa-IR', 'ur-PK', 'syr'])
})

test('Chinese phones offer Chinese and English, and no setting for local names', async () => {
  phone('zh-TW')
  expect(getLanguageOptions().map(({ value }) => value)).toEqual(['en', 'zh-CN', 'zh-Hant'])
  expect(isShowNativeLangSwitch()).toBe(false)
  phone('en-US')
  expect(getLanguageOptions()).toHaveLength(15)
  expect(isShowNativeLangSwitch()).toBe(true)
  // never shown if the app is in Chinese
  await translator.setLocale('zh-CN')
  expect(isShowNativeLangSwitch()).toBe(false)
  await translator.setLocale('en')
})

test('local names are shown unless the app is in Chinese or the user has disabled them', () => {
  expect(isShowNativeLang()).toBe(true)
  platformStorage.set('SHOW_NATIVE_LANG', false)
  expect(isShowNativeLang()).toBe(false)
  platformStorage.set('SHOW_NATIVE_LANG', true)
  expect(isShowNativeLang()).toBe(true)
  platformStorage.set('platformLocale', 'zh-Hant')
  expect(isShowNativeLang()).toBe(false)
})

test('languages are shown with their own names, unknown ones with their code', () => {
  expect(['PT-br', 'zh-Hant', 'ja-JP', '', undefined].map(getLanguageNameByPrefix)).toEqual([
    'Português',
    '中文',
    'ja',
    'Unknown',
    'Unknown',
  ])
  const systemName = (language: string) => (phone(language), getSystemLanguageName())
  expect(['id-ID', 'ms-MY', 'tr-TR', ''].map(systemName)).toEqual(['Bahasa Indonesia', 'Melayu', 'Türkçe', 'Unknown'])
})
