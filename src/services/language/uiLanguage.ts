import { Locale } from 'vant'
import { CacheKeys } from '@/config/stored'
import { toFormatLocale, detectAppLanguage, getDirection } from '@/locale/language'
import { t, translator, type Language } from '@/locale/translator'
import { globalData } from '@/store/globalData'
import { storage } from '@/utils/storage/cache'

/** Loads the texts of a language, then updates everything that depends on it, such as the text direction. */
export async function applyLanguage(language: Language) {
  await translator.setLocale(language)
  const { locale } = translator
  const dateLocale = toFormatLocale(locale)
  globalData.direction = getDirection(locale)
  storage.setItem('appDirection', globalData.direction)
  storage.setItem(CacheKeys.PLATFORM_LOCALE, locale)
  document.documentElement.lang = locale
  // texts inside Vant's components
  Locale.use('app', {
    cancel: t('commons.cancel'),
    confirm: t('commons.confirm'),
    delete: t('common.delete'),
    clear: t('common.clear'),
    loading: t('commons.loading'),
    vanCascader: { select: t('commons.pleaseSelect') },
    vanCalendar: {
      title: t('travelProductDetail.selectDatePlaceholder'),
      // 1 August 2027 is a Sunday, so these are the names of the weekdays from Sunday on
      weekdays: () =>
        Array.from({ length: 7 }, (_, day) =>
          new Date(2027, 7, 1 + day).toLocaleDateString(dateLocale, { weekday: 'short' }),
        ),
      monthTitle: (year: number, month: number) =>
        new Date(year, month - 1).toLocaleDateString(dateLocale, { year: 'numeric', month: 'long' }),
    },
  })
}

/** Applies the selected language, or the phone's language at the first start. Call before the first render. */
export async function initLanguage() {
  const language = detectAppLanguage()
  if (storage.getItem('locale') !== language) storage.setItem('locale', language)
  try {
    await applyLanguage(language)
  } catch (error) {
    console.warn('[Lang] No texts, the app speaks English:', language, error)
    await applyLanguage('en')
  }
}
