import dayjs from 'dayjs'
import { toFormatLocale } from '@/locale/language'
import { t, translator } from '@/locale/translator'
import { getServerTime } from '@/utils/server/clock'
import { formatTime } from '@/utils/text/time'

const MINUTE_MS = 60_000
const TIME_LABEL_GAP_MS = 5 * MINUTE_MS

const daysAgo = (time: number) => dayjs(getServerTime()).startOf('day').diff(dayjs(time).startOf('day'), 'day')

/**
 * Formats the time that is shown above a message: the time of day, for older messages with the weekday or date, for
 * those of other years only the date.
 */
export function formatMessageTime(time?: number) {
  if (!time) return ''
  const days = daysAgo(time)
  // most messages are from today; this format is faster than the localized one
  if (days === 0) return dayjs(time).format('HH:mm')
  if (days > 0 && days < 7) return formatTime(time, translator.locale)
  return dayjs(time).format(dayjs(time).isSame(dayjs(getServerTime()), 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD')
}

/** Whether to show the time above a message: yes for the first one, and if the previous one is some minutes older. */
export const shouldShowTimeLabel = (time?: number, previousTime?: number) =>
  !previousTime || (time !== undefined && time - previousTime >= TIME_LABEL_GAP_MS)

/** Formats the time at which a conversation was last used. */
export function formatSessionTime(time: number) {
  if (!time) return ''
  const locale = toFormatLocale(translator.locale)
  const formatWith = (options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(locale, options).format(time)
  const age = getServerTime() - time
  if (age < MINUTE_MS) return t('travel.justNow')
  // the style "narrow" is only good in English: in Russian and French it shows "-30 min"
  if (age < 60 * MINUTE_MS)
    return new Intl.RelativeTimeFormat(locale, { style: locale.startsWith('en') ? 'narrow' : 'short' }).format(
      -Math.floor(age / MINUTE_MS),
      'minute',
    )
  const days = daysAgo(time)
  if (days === 0) return formatWith({ hour: '2-digit', minute: '2-digit' })
  if (days === 1) return t('travel.yesterday')
  return formatWith({
    month: 'short',
    day: 'numeric',
    year: dayjs(time).isSame(dayjs(getServerTime()), 'year') ? undefined : 'numeric',
  })
}

/** Formats the length of a trip, such as "4 days". */
export function formatDays(days: number) {
  const count = new Intl.NumberFormat(toFormatLocale(translator.locale), {
    style: 'unit',
    unit: 'day',
    unitDisplay: 'long',
  })
  return t('planner.duration', { days: count.format(days) })
}
