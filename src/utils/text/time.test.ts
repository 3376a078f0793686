import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { translator, type Language } from '@/locale/translator'
import { sendWithClockCorrection } from '@/utils/server/clock'
import {
  formatDayFromNow,
  formatDay,
  formatLocalTime,
  formatMonthDay,
  formatTime,
  formatUTCTime,
  type TimeMode,
  formatTimeRange,
} from './time'

const zone = process.env.TZ
beforeEach(() => {
  process.env.TZ = 'Asia/Kuala_Lumpur'
  // Wednesday, 00:10 in Kuala Lumpur, still Tuesday in UTC
  vi.useFakeTimers({ now: new Date('2027-06-15T16:10:00Z') })
})
afterEach(() => void vi.useRealTimers())
afterAll(() => void (process.env.TZ = zone))

test.each([
  ['today, counted in the phone’s zone', '2027-06-15T16:05:00Z', 'en', '00:05'],
  ['the evening before', '2027-06-15T15:30:00Z', 'en', 'Yesterday 23:30'],
  ['a text without a zone, as written', '2027-06-15 23:30:00', 'en', 'Yesterday 23:30'],
  ['another zone', '2027-06-15T10:30:00-05:00', 'zh_CN', '昨天 23:30'],
  ['three days ago', '2027-06-13 09:05', 'en', 'Sunday 09:05'],
  ['a later day', '2027-06-17 09:05', 'fr-FR', 'jeudi 09:05'],
  ['this year', '2027-06-06 09:05', 'en', '06/06 09:05'],
  ['this year', '2027-01-31 09:05', 'ar', '31/01 09:05'],
  ['this year', '2027-01-31 09:05', 'zh-CN', '01月31日 09:05'],
  ['last year', '2026-12-31 09:05', 'ar', '2026/12/31 09:05'],
  ['last year', '2026-12-31 09:05', 'zh', '2026年12月31日 09:05'],
  ['seconds', 1_700_000_000, 'en', '2023/11/15 06:13'],
  ['seconds, up to the limit', 1e12, 'en', 'Friday 09:46'],
  ['milliseconds, past the limit', 1e12 + 1, 'en', '2001/09/09 09:46'],
  ['the evening before', '2027-06-15 23:30', 'de', 'Gestern 23:30'],
  ['the evening before', '2027-06-15 23:30', 'ur-PK', 'کل 23:30'],
  ['the evening before', '2027-06-15 23:30', 'fa-IR', 'دیروز 23:30'],
  ['three days ago', '2027-06-13 09:05', 'tr-TR', 'Pazar 09:05'],
  ['this year', '2027-01-31 09:05', 'fr-FR', '31/01 09:05'],
  ['last year', '2026-12-31 09:05', 'fa-IR', '2026/12/31 09:05'],
  ['a language that there is not', '2027-06-15 23:30', 'tlh', 'Yesterday 23:30'],
])('chat time, %s: %s in %s', (_, value, language, shown) => {
  expect(formatTime(value, language)).toBe(shown)
  expect(formatTime(value, language, 'weekly' as TimeMode)).toBe(shown)
})

test('the weekday is still right after a flight to the east', () => {
  const format = () => formatTime('2027-06-13 09:05', 'en')
  expect(format()).toBe('Sunday 09:05')
  process.env.TZ = 'Pacific/Auckland'
  expect(format()).toBe('Sunday 09:05')
})

test.each([
  ['2027-06-15T16:05:00Z', 'en', '5 minutes ago'],
  // the server writes UTC, whatever the phone's zone
  ['2027-06-15 16:05:00', 'bn-BD', '5 মিনিট আগে'],
  ['2027-06-15 16:05:00', 'ar', 'قبل 5 دقائق'],
  ['2027-06-15 16:05:00', 'zh-Hant', '5 分鐘前'],
  ['2027-06-15 13:09:00', 'ru', '3 часа назад'],
  ['2027-06-14 13:09:00', 'fa-IR', '1 روز پیش'],
  ['2027-04-30 13:09:00', 'pt-BR', 'há 1 mês'],
  ['2025-04-30 13:09:00', 'hi-IN', '2 वर्ष पहले'],
  ['2027-06-15 16:09:30', 'en', 'Just now'],
])('relative time: %s in %s is "%s"', (value, language, shown) => {
  expect(formatTime(value, language, 'relative')).toBe(shown)
})

test('relative times use the server’s clock', async () => {
  const setServerTime = (date: number) =>
    sendWithClockCorrection(
      async () => ({ date }),
      () => false,
    )
  const now = Date.now()
  vi.setSystemTime(now - 86_400_000)
  await setServerTime(now)
  expect([formatTime(now, 'en'), formatTime(now - 300_000, 'en', 'relative'), formatDayFromNow(1)]).toEqual([
    '00:10',
    '5 minutes ago',
    '2027-06-17',
  ])
  vi.setSystemTime(now)
  await setServerTime(now)
  expect(formatDayFromNow(1)).toBe('2027-06-17')
})

test('the formats "relative", "standard" and "full"', () => {
  expect(formatTime('2027-06-15T13:10:00Z', 'en', 'relative')).toBe('3 hours ago')
  expect(formatTime('2027-06-15T16:12:00Z', 'fr-FR', 'relative')).toBe('dans 2 minutes')
  expect(formatTime('2027-06-15T23:00:00Z', 'en', 'standard')).toBe('June 16, 2027')
  expect(formatTime('2027-06-15T23:00:00Z', 'zh-CN', 'full')).toBe('2027年06月16日 星期三 07:00:00')
  expect(formatUTCTime('2027-06-15T23:00:00Z')).toBe('2027年06月15日 星期二 23:00:00')
  expect(formatLocalTime(1_700_000_000, 'en')).toBe('2023-11-15 06:13:20')
  expect(['2027-03-06T23:00:00Z', 1_700_000_000_000, '2027-03-07', '', undefined, 'soon'].map(formatMonthDay)).toEqual([
    '03/07',
    '11/15',
    '03/07',
    '',
    '',
    '',
  ])
  expect(formatDay('2027-06-15T23:00:00Z')).toBe('2027-06-16')
})

test('`formatMonthDay` uses the order of the app’s language', async () => {
  const read = async (locale: Language) => {
    await translator.setLocale(locale)
    return formatMonthDay('2027-02-01')
  }
  for (const [locale, day] of [
    ['de', '01/02'],
    ['ar', '01/02'],
    ['zh-CN', '02/01'],
    ['fa-IR', '02/01'],
    ['en', '02/01'],
  ] as const)
    expect(await read(locale), locale).toBe(day)
})

test('missing times are formatted as an empty text; invalid ones are also logged', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect([0, null, undefined, '', Number.NaN].map(value => formatTime(value))).toEqual(['', '', '', '', ''])
  expect(warn).not.toHaveBeenCalled()
  expect(formatTime('soon', 'en')).toBe('')
  expect(['soon', undefined].flatMap(value => [formatLocalTime(value), formatDay(value)])).toEqual(['', '', '', ''])
  expect(warn).toHaveBeenCalledExactlyOnceWith('时间格式化失败，输入值:', 'soon')
})

test.each([
  ['10:00 - 22:00', '10:00 – 22:00'],
  ['11:00-14:00, 17:00-22:00', '11:00 – 14:00, 17:00 – 22:00'],
  ['星期一: 11:00-14:30,17:30-22:00', '星期一: 11:00 – 14:30, 17:30 – 22:00'],
])('the opening hours %j are formatted as %j', (hours, text) => expect(formatTimeRange(hours)).toBe(text))
