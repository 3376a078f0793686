import type { ReviewRecord } from '@/api/restaurantReview'
import { getLanguageNameByPrefix } from '@/locale/language'
import { t, translator } from '@/locale/translator'
import { getInitial, getNameColor, type LetterAvatar } from '@/utils/text/avatar'

/** The version selected by the user, if it differs from the default. */
export type Reading = 'original' | 'translation'

export interface ReviewText {
  text: string
  /** Labels to show below the text: "Translated from …", "Translate to …", "Show Original". */
  translateFrom?: boolean
  translateTo?: boolean
  showOriginal?: boolean
}

const getLanguagePart = (code = '') => code.split('-')[0]!
export const isSameLanguage = (a?: string, b?: string) => Boolean(a && b) && getLanguagePart(a) === getLanguagePart(b)

/** Returns the original text if it is in the user's language, otherwise the translation if there is one. */
export function reviewText({ comment, language, targetLang }: Pick<ReviewRecord, 'comment' | 'language' | 'targetLang'>, reader: string, reading?: Reading): ReviewText {
  const { source = '', target = '' } = comment ?? {}
  if (isSameLanguage(language, reader)) return { text: source }
  if (reading === 'original') return { text: source, translateTo: true }
  const rest = reading === 'translation' || isSameLanguage(targetLang, reader) ? { showOriginal: true } : { translateTo: true }
  return target ? { text: target, translateFrom: true, ...rest } : { text: source, ...rest }
}

const NAMED_LANGUAGES = ['en', 'zh', 'ar', 'id'] as const

/** Returns the name of a language in the current language. */
export function languageName(code = '') {
  const language = getLanguagePart(code.trim().toLowerCase())
  const namedLanguage = NAMED_LANGUAGES.find(name => name === language)
  if (namedLanguage) return t(`locale.${namedLanguage}`)
  const names = new Intl.DisplayNames(translator.locale, { type: 'language' })
  return /^[a-z]{2,3}$/.test(language) ? names.of(language)! : getLanguageNameByPrefix(code)
}

export const reviewerAvatar = (name?: string | null): LetterAvatar => (name ? { initial: getInitial(name), bgColor: getNameColor(name) } : { initial: '', bgColor: '#007AFF' })
