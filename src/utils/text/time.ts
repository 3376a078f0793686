import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { toDateLocale, getDirection } from '@/locale/language'
import { t, translator } from '@/locale/translator'
import { getSystemInfo } from '@/platform/system'
import { getServerTime } from '@/utils/server/clock'

dayjs.extend(utc)

/** Epoch seconds or milliseconds, or a date as text. */
export type TimeValue = number | string | Date | null | undefined
export type TimeMode = 'chat' | 'relative' | 'standard' | 'full'

function wordsOf(language: string) {
  const wanted = (language || getSystemInfo().language || 'zh-CN').replace('_', '-')
  // the rules for plurals tell at once; the formats of dates and numbers first look through all languages of the phone
  const [known = 'en'] = Intl.PluralRules.supportedLocalesOf(/^[a-z]{2,3}(-\w+)*$/i.test(wanted) ? wanted : 'en')
  const locale = toDateLocale(known)
  // most times are told without them, and phones take a while to make them
  let weekday: Intl.DateTimeFormat | undefined
  let relative: Intl.RelativeTimeFormat | undefined
  return {
    locale,
    isChinese: known.startsWith('zh'),
    /** "06/15", where others write "15/06". */
    isMonthFirst: /^(en|fa)/.test(known),
    // 1 August 2027 is a Sunday
    weekday: (time: Dayjs) => (weekday ??= new Intl.DateTimeFormat(locale, { weekday: 'long' })).format(new Date(2027, 7, 1 + time.day())),
    /** It stands by itself, so that it begins like a sentence. Urdu has a shorter word than the phone's. */
    yesterday: () =>
      known.startsWith('ur') ? 'کل' : new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(-1, 'day').replace(/^./u, first => first.toLocaleUpperCase(known)),
    relative: (count: number, unit: Intl.RelativeTimeFormatUnit) => (relative ??= new Intl.RelativeTimeFormat(locale)).format(count, unit),
  }
}
type Words = ReturnType<typeof wordsOf>

// most callers speak the app's language
let last: { language: string; words: Words } | undefined
function wordsFor(language = '') {
  if (last?.language !== language) last = { language, words: wordsOf(language) }
  return last.words
}

const toMilliseconds = (value: TimeValue) => (typeof value === 'number' && value <= 1e12 ? value * 1000 : value)

/** As conversations show it: the nearer the moment, the shorter. */
function chatTime(time: Dayjs, now: Dayjs, { isChinese, isMonthFirst, weekday, yesterday }: Words) {
  const daysAgo = now.startOf('day').diff(time.startOf('day'), 'day')
  const clock = time.format('HH:mm')
  if (daysAgo === 0) return clock
  if (daysAgo === 1) return `${yesterday()} ${clock}`
  if (daysAgo < 7) return `${weekday(time)} ${clock}`
  if (time.year() !== now.year()) return time.format(isChinese ? 'YYYY年MM月DD日 HH:mm' : 'YYYY/MM/DD HH:mm')
  return time.format(isChinese ? 'MM月DD日 HH:mm' : isMonthFirst ? 'MM/DD HH:mm' : 'DD/MM HH:mm')
}

const MINUTE = 60_000
const UNITS = [
  ['year', 365 * 1440 * MINUTE],
  ['month', 30 * 1440 * MINUTE],
  ['day', 1440 * MINUTE],
  ['hour', 60 * MINUTE],
  ['minute', MINUTE],
] as const

/** "5 minutes ago", in the largest unit of which there is one. */
function distance(time: Dayjs, now: Dayjs, { relative }: Words) {
  const away = time.diff(now)
  const [unit, length] = UNITS.find(([, length]) => Math.abs(away) >= length) ?? []
  return unit ? relative(Math.trunc(away / length!), unit) : t('postDetail.justNow')
}

function format(value: TimeValue, language: string | undefined, mode: TimeMode, read: typeof dayjs | typeof dayjs.utc) {
  if (!value) return ''
  const time = read(toMilliseconds(value))
  if (!time.isValid()) {
    console.warn('时间格式化失败，输入值:', value)
    return ''
  }
  const words = wordsFor(language)
  const inWords = (options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(words.locale, options).format(time.toDate())
  if (mode === 'relative') return distance(time, read(getServerTime()), words)
  if (mode === 'standard') return words.isChinese ? time.format('YYYY年MM月DD日') : inWords({ dateStyle: 'long' })
  if (mode === 'full') return words.isChinese ? time.format(`YYYY年MM月DD日 ${words.weekday(time)} HH:mm:ss`) : inWords({ dateStyle: 'full', timeStyle: 'short' })
  return chatTime(time, read(getServerTime()), words)
}

/**
 * A time for people to read, in the phone's time zone. A text without a zone is a wall-clock time and shows as written;
 * how long ago that was is counted from UTC, in which the server writes it. In the phone's language unless one is given;
 * empty when there is no time to show.
 */
export const formatTime = (value: TimeValue, language?: string, mode: TimeMode = 'chat') => format(value, language, mode, mode === 'relative' ? dayjs.utc : dayjs)

/** In the phone's time zone; empty for what is no date. */
const dayAs = (form: string) => (value: TimeValue) => {
  const time = dayjs(toMilliseconds(value || null))
  return time.isValid() ? time.format(form) : ''
}
/** "2027-03-07" */
export const formatDay = dayAs('YYYY-MM-DD')
/** The day after so many days, in the same form: 0 is today by the server's clock, in the phone's time zone. */
export const formatDayFromNow = (days: number) => formatDay(dayjs(getServerTime()).add(days, 'day').valueOf())
const [monthFirst, dayFirst] = [dayAs('MM/DD'), dayAs('DD/MM')]
/** "03/07", month and day alone, as traders write them; "07/03" where that is the reader's order. */
export function formatMonthDay(value: TimeValue) {
  const { isMonthFirst, isChinese } = wordsFor(translator.locale)
  return isMonthFirst || isChinese ? monthFirst(value) : dayFirst(value)
}

export const formatUTCTime = (value: TimeValue) => format(value, 'zh-cn', 'full', dayjs.utc)

/** Date and time to the second; empty for what is no date. */
export function formatLocalTime(value: TimeValue, language = 'zh-cn') {
  const time = dayjs(toMilliseconds(value ?? null))
  if (!time.isValid()) return ''
  return time.format(wordsFor(language).isChinese ? 'YYYY年MM月DD日 HH:mm:ss' : 'YYYY-MM-DD HH:mm:ss')
}

/** "2027-01-31 09:05" on the phone's clock, for orders and receipts; what is no date stays as it was written. */
export function formatDateTime(value: TimeValue) {
  const time = dayjs(toMilliseconds(value ?? null))
  if (!time.isValid()) return String(value ?? '')
  const text = time.format('YYYY-MM-DD HH:mm')
  // set apart, or the words around it would put the hour before the day
  return getDirection(translator.locale) === 'rtl' ? `\u2066${text}\u2069` : text
}

/** For developers: one value as every reading gives it. A number counts as milliseconds here. @public */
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
