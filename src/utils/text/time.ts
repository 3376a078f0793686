import dayjs, { type Dayjs } from 'dayjs'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import utc from 'dayjs/plugin/utc'
import 'dayjs/locale/ar'
import 'dayjs/locale/fr'
import 'dayjs/locale/id'
import 'dayjs/locale/ms'
import 'dayjs/locale/ur'
import 'dayjs/locale/zh-cn'
import { systemInfo } from '@/platform/system'

dayjs.extend(localizedFormat)
dayjs.extend(relativeTime)
dayjs.extend(utc)

/** Epoch seconds or milliseconds, or a date as text. */
export type TimeValue = number | string | Date | null | undefined
export type TimeMode = 'chat' | 'relative' | 'standard' | 'full'

const YESTERDAY = { en: 'Yesterday', 'zh-cn': '昨天', ar: 'أمس', id: 'Kemarin', fr: 'Hier', ms: 'Semalam', ur: 'کل' }
type DateLocale = keyof typeof YESTERDAY

const DATE_LOCALES: Record<string, DateLocale | undefined> = {
  zh: 'zh-cn',
  'zh-cn': 'zh-cn',
  'zh-hans': 'zh-cn',
  ar: 'ar',
  'ar-sa': 'ar',
  id: 'id',
  fr: 'fr',
  'fr-fr': 'fr',
  ms: 'ms',
  'ms-my': 'ms',
  ur: 'ur',
  'ur-pk': 'ur',
}

function dateLocale(language = ''): DateLocale {
  const wanted = language || systemInfo().language || 'zh-cn'
  return DATE_LOCALES[wanted.toLowerCase().replace('_', '-')] ?? 'en'
}

const toMilliseconds = (value: TimeValue) => (typeof value === 'number' && value <= 1e12 ? value * 1000 : value)

/** As conversations show it: the nearer the moment, the shorter. */
function chatTime(time: Dayjs, now: Dayjs, locale: DateLocale) {
  const daysAgo = now.startOf('day').diff(time.startOf('day'), 'day')
  if (daysAgo === 0) return time.format('HH:mm')
  if (daysAgo === 1) return `${YESTERDAY[locale]} ${time.format('HH:mm')}`
  if (daysAgo < 7) return time.format('dddd HH:mm')
  if (time.year() !== now.year()) return time.format(locale === 'zh-cn' ? 'YYYY年MM月DD日 HH:mm' : 'YYYY/MM/DD HH:mm')
  return time.format(locale === 'zh-cn' ? 'MM月DD日 HH:mm' : locale === 'ar' ? 'DD/MM HH:mm' : 'MM/DD HH:mm')
}

function format(value: TimeValue, language: string | undefined, mode: TimeMode, read: typeof dayjs | typeof dayjs.utc) {
  if (!value) return ''
  const locale = dateLocale(language)
  const time = read(toMilliseconds(value)).locale(locale)
  if (!time.isValid()) {
    console.warn('时间格式化失败，输入值:', value)
    return ''
  }
  if (mode === 'relative') return time.from(read())
  if (mode === 'standard') return time.format(locale === 'zh-cn' ? 'YYYY年MM月DD日' : 'LL')
  if (mode === 'full') return time.format(locale === 'zh-cn' ? 'YYYY年MM月DD日 dddd HH:mm:ss' : 'LLLL')
  return chatTime(time, read(), locale)
}

/**
 * A time for people to read, in the phone's time zone; a text without a zone is a wall-clock time and shows as
 * written. In the phone's language unless one is given; empty when there is no time to show.
 */
export const formatTime = (value: TimeValue, language?: string, mode: TimeMode = 'chat') => format(value, language, mode, dayjs)

export const formatUTCTime = (value: TimeValue) => format(value, 'zh-cn', 'full', dayjs.utc)

/** Date and time to the second; empty for what is no date. */
export function formatLocalTime(value: TimeValue, language = 'zh-cn') {
  const time = dayjs(toMilliseconds(value ?? null))
  if (!time.isValid()) return ''
  return time.format(dateLocale(language) === 'zh-cn' ? 'YYYY年MM月DD日 HH:mm:ss' : 'YYYY-MM-DD HH:mm:ss')
}

/** For developers: one value as every reading gives it. A number counts as milliseconds here. */
export function debugTimestamp(value: TimeValue) {
  const seconds = 'YYYY-MM-DD HH:mm:ss'
  const shown = {
    utc: dayjs.utc(value).format(seconds),
    local: dayjs(value).format(seconds),
    formatTimeResult: formatTime(value, 'zh-cn', 'full'),
  }
  console.log('[Time]', value, shown.utc, shown.local, dayjs().utcOffset(), shown.formatTimeResult, formatTime(value, 'zh-cn'))
  return shown
}
