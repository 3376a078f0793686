import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { toFormatLocale, getDirection } from '@/locale/language'
import { t, translator } from '@/locale/translator'
import { getSystemInfo } from '@/platform/system'
import { getServerTime } from '@/utils/server/clock'

dayjs.extend(utc)

/** Epoch seconds or milliseconds, or a date as text. */
export type TimeValue = number | string | Date | null | undefined
/**
 * 'chat': the more recent, the shorter; 'relative': "5 minutes ago"; 'standard': the date; 'full': date, weekday and
 * time.
 */
export type TimeMode = 'chat' | 'relative' | 'standard' | 'full'

function createFormats(language: string) {
  const requested = (language || getSystemInfo().language || 'zh-CN').replace('_', '-')
  // `PluralRules` finds the supported locale quickly; date and number formats load all languages of the phone first
  const [supported = 'en'] = Intl.PluralRules.supportedLocalesOf(
    /^[a-z]{2,3}(-\w+)*$/i.test(requested) ? requested : 'en',
  )
  const locale = toFormatLocale(supported)
  // created on first use, because they are slow to create and not always needed
  let weekday: Intl.DateTimeFormat | undefined
  let relative: Intl.RelativeTimeFormat | undefined
  return {
    locale,
    isChinese: supported.startsWith('zh'),
    /** Whether the month comes first: "06/15", not "15/06". False for Chinese, which callers handle separately. */
    isMonthFirst: /^(en|fa)/.test(supported),
    // 1 August 2027 is a Sunday. In UTC, because the phone's time zone may have changed since the format was created.
    weekday: (time: Dayjs) =>
      (weekday ??= new Intl.DateTimeFormat(locale, { weekday: 'long', timeZone: 'UTC' })).format(
        Date.UTC(2027, 7, 1 + time.day()),
      ),
    /** Capitalized, because it begins the text. Urdu has a shorter word than the one in `Intl`. */
    yesterday: () =>
      supported.startsWith('ur')
        ? 'کل'
        : new Intl.RelativeTimeFormat(locale, { numeric: 'auto' })
            .format(-1, 'day')
            .replace(/^./u, first => first.toLocaleUpperCase(supported)),
    relative: (count: number, unit: Intl.RelativeTimeFormatUnit) =>
      (relative ??= new Intl.RelativeTimeFormat(locale)).format(count, unit),
  }
}
type Formats = ReturnType<typeof createFormats>

// cached, because most callers use the same language
let cached: { language: string; formats: Formats } | undefined
function getFormats(language = '') {
  if (cached?.language !== language) cached = { language, formats: createFormats(language) }
  return cached.formats
}

const toMilliseconds = (value: TimeValue) => (typeof value === 'number' && value <= 1e12 ? value * 1000 : value)

/** Formats a time for conversations: the more recent, the shorter. */
function formatChatTime(time: Dayjs, now: Dayjs, { isChinese, isMonthFirst, weekday, yesterday }: Formats) {
  const daysAgo = now.startOf('day').diff(time.startOf('day'), 'day')
  const clock = time.format('HH:mm')
  if (daysAgo === 0) return clock
  if (daysAgo === 1) return `${yesterday()} ${clock}`
  if (daysAgo < 7) return `${weekday(time)} ${clock}`
  if (time.year() !== now.year()) return time.format(isChinese ? 'YYYY年MM月DD日 HH:mm' : 'YYYY/MM/DD HH:mm')
  return time.format(isChinese ? 'MM月DD日 HH:mm' : isMonthFirst ? 'MM/DD HH:mm' : 'DD/MM HH:mm')
}

const MINUTE_MS = 60_000
const UNITS = [
  ['year', 365 * 1440 * MINUTE_MS],
  ['month', 30 * 1440 * MINUTE_MS],
  ['day', 1440 * MINUTE_MS],
  ['hour', 60 * MINUTE_MS],
  ['minute', MINUTE_MS],
] as const

/** Formats the distance in the largest unit that fits: "5 minutes ago". */
function formatDistance(time: Dayjs, now: Dayjs, { relative }: Formats) {
  const difference = time.diff(now)
  const [unit, length] = UNITS.find(([, length]) => Math.abs(difference) >= length) ?? []
  return unit ? relative(Math.trunc(difference / length!), unit) : t('postDetail.justNow')
}

function format(
  value: TimeValue,
  language: string | undefined,
  mode: TimeMode,
  parse: typeof dayjs | typeof dayjs.utc,
) {
  if (!value) return ''
  const time = parse(toMilliseconds(value))
  if (!time.isValid()) {
    console.warn('时间格式化失败，输入值:', value)
    return ''
  }
  const formats = getFormats(language)
  const formatWithIntl = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(formats.locale, options).format(time.toDate())
  if (mode === 'relative') return formatDistance(time, parse(getServerTime()), formats)
  if (mode === 'standard')
    return formats.isChinese ? time.format('YYYY年MM月DD日') : formatWithIntl({ dateStyle: 'long' })
  if (mode === 'full')
    return formats.isChinese
      ? time.format(`YYYY年MM月DD日 ${formats.weekday(time)} HH:mm:ss`)
      : formatWithIntl({ dateStyle: 'full', timeStyle: 'short' })
  return formatChatTime(time, parse(getServerTime()), formats)
}

/**
 * Formats a time in the phone's time zone, and in the phone's language unless one is given. Texts without a time zone
 * are shown as written, except in the mode 'relative', which reads them as UTC, as the server writes them. Returns an
 * empty text if there is no time.
 */
export const formatTime = (value: TimeValue, language?: string, mode: TimeMode = 'chat') =>
  format(value, language, mode, mode === 'relative' ? dayjs.utc : dayjs)

/** Creates a function that formats a date in the phone's time zone. It returns an empty text for an invalid date. */
const createDayFormatter = (template: string) => (value: TimeValue) => {
  const time = dayjs(toMilliseconds(value || null))
  return time.isValid() ? time.format(template) : ''
}
/** Formats a date as "2027-03-07". */
export const formatDay = createDayFormatter('YYYY-MM-DD')
/**
 * Returns the date this many days from today, formatted by `formatDay`. Uses the server's clock and the phone's time
 * zone.
 */
export const formatDayFromNow = (days: number) => formatDay(dayjs(getServerTime()).add(days, 'day').valueOf())
const [formatMonthFirst, formatDayFirst] = [createDayFormatter('MM/DD'), createDayFormatter('DD/MM')]
/** Formats month and day as "03/07", or as "07/03" if the app's language puts the day first. */
export function formatMonthDay(value: TimeValue) {
  const { isMonthFirst, isChinese } = getFormats(translator.locale)
  return isMonthFirst || isChinese ? formatMonthFirst(value) : formatDayFirst(value)
}

/** Formats a time in UTC, always in Chinese: "2027年06月15日 星期二 23:00:00". */
export const formatUTCTime = (value: TimeValue) => format(value, 'zh-cn', 'full', dayjs.utc)

/**
 * Formats date and time: "2027年06月15日 23:00:00" in Chinese, "2027-06-15 23:00:00" in other languages. Returns an empty
 * text for an invalid date.
 */
export function formatLocalTime(value: TimeValue, language = 'zh-cn') {
  const time = dayjs(toMilliseconds(value ?? null))
  if (!time.isValid()) return ''
  return time.format(getFormats(language).isChinese ? 'YYYY年MM月DD日 HH:mm:ss' : 'YYYY-MM-DD HH:mm:ss')
}

/** Formats date and time for orders and receipts: "2027-01-31 09:05". Invalid dates are returned unchanged. */
export function formatDateTime(value: TimeValue) {
  const time = dayjs(toMilliseconds(value ?? null))
  if (!time.isValid()) return String(value ?? '')
  const text = time.format('YYYY-MM-DD HH:mm')
  // isolated, because surrounding right-to-left text would put the hour before the day
  return getDirection(translator.locale) === 'rtl' ? `\u2066${text}\u2069` : text
}

/**
 * Formats ranges of times such as "11:00-14:00,17:00-22:00" as "11:00 – 14:00, 17:00 – 22:00". In right-to-left
 * languages the dash puts the first time on the right, where a hyphen would keep it on the left, and so does the space
 * after the comma. For this, the text must not be inside `.ltr` or `<bdi>`.
 */
export const formatTimeRange = (range: string) => range.replace(/(\d)\s*-\s*(?=\d)/g, '$1 – ').replace(/,(?=\d)/g, ', ')

/** For debugging: returns one value in all interpretations. `utc` and `local` read numbers as milliseconds. @public */
export function debugTimestamp(value: TimeValue) {
  const seconds = 'YYYY-MM-DD HH:mm:ss'
  const interpretations = {
    utc: dayjs.utc(value).format(seconds),
    local: dayjs(value).format(seconds),
    formatTimeResult: formatTime(value, 'zh-cn', 'full'),
  }
  console.log(
    '[Time]',
    value,
    interpretations.utc,
    interpretations.local,
    dayjs().utcOffset(),
    interpretations.formatTimeResult,
    formatTime(value, 'zh-cn'),
  )
  return interpretations
}
