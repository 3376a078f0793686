import type { RestaurantReview } from '@/api/restaurantReview'
import { getLanguageNameByPrefix } from '@/locale/language'
import { t, translator } from '@/locale/translator'
import { getInitial, getNameColor, type GeneratedAvatar } from '@/utils/text/avatar'

/** The version of a review that the user has selected. Without a selection, the language of the user decides. */
export type ReviewTextVersion = 'original' | 'translation'

export interface DisplayedReviewText {
  text: string
  /** Shows "Translated from …" below the text. */
  isTranslated?: boolean
  /** Shows the button "Translate to …" below the text. */
  canTranslate?: boolean
  /** Shows the button "Show Original" below the text. */
  canShowOriginal?: boolean
}

const getLanguageWithoutRegion = (code = '') => code.split('-')[0]!
/** Whether two language codes name the same language, whatever their regions: `en` and `en-US`. */
export const isSameLanguage = (a?: string, b?: string) =>
  Boolean(a && b) && getLanguageWithoutRegion(a) === getLanguageWithoutRegion(b)

/**
 * Returns the original text if it is in the user's language or `selectedVersion` asks for it, otherwise the translation
 * if there is one.
 */
export function getReviewText(
  { comment, language, targetLang }: Pick<RestaurantReview, 'comment' | 'language' | 'targetLang'>,
  userLanguage: string,
  selectedVersion?: ReviewTextVersion,
): DisplayedReviewText {
  const { source = '', target = '' } = comment ?? {}
  if (isSameLanguage(language, userLanguage)) return { text: source }
  if (selectedVersion === 'original') return { text: source, canTranslate: true }
  const button =
    selectedVersion === 'translation' || isSameLanguage(targetLang, userLanguage)
      ? { canShowOriginal: true }
      : { canTranslate: true }
  return target ? { text: target, isTranslated: true, ...button } : { text: source, ...button }
}

/** Languages whose names have a translation key, such as `locale.en`. The browser provides the names of all others. */
const LANGUAGES_WITH_NAME_KEY = ['en', 'zh', 'ar', 'id'] as const

/** Returns the name of a language, such as "French" for `fr-FR`, in the language of the app. */
export function getLanguageName(code = '') {
  const language = getLanguageWithoutRegion(code.trim().toLowerCase())
  const nameKey = LANGUAGES_WITH_NAME_KEY.find(key => key === language)
  if (nameKey) return t(`locale.${nameKey}`)
  const names = new Intl.DisplayNames(translator.locale, { type: 'language' })
  return /^[a-z]{2,3}$/.test(language) ? names.of(language)! : getLanguageNameByPrefix(code)
}

/** Returns the letter and the colour that replace a missing profile picture. */
export const getReviewerAvatar = (name?: string | null): GeneratedAvatar =>
  name ? { initial: getInitial(name), bgColor: getNameColor(name) } : { initial: '', bgColor: '#007AFF' }
