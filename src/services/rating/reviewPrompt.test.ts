import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appRating } from '@/platform/rating'
import { getSystemInfo } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import { openDialogs } from '@/utils/screen/dialogs'
import { reviewPrompt } from './reviewPrompt'

const DAY = 86_400_000

vi.mock('@/platform/system', () => ({ getSystemInfo: vi.fn(), isNativeApp: false }))
const testFlight = vi.hoisted(() => ({ on: false }))
vi.mock('@/platform/rating', () => ({
  appRating: { openAppstore: vi.fn(async () => {}), iosRequestReview: vi.fn(async () => {}), review: vi.fn() },
  isTestFlight: async () => testFlight.on,
}))

const phone = (osName: string, language = 'en-GB', region = language.split('-')[1] ?? '') =>
  vi.mocked(getSystemInfo).mockReturnValue({ osName, language, region } as ReturnType<typeof getSystemInfo>)
const record = () => storage.getItem('review_prompt_data') || undefined
const pass = (days: number) => vi.setSystemTime(Date.now() + days * DAY)

/** Triggers the prompt, answers its dialog, and returns whether there was one. */
async function isAsked(answer = false) {
  const asked = reviewPrompt.promptReview()
  await vi.advanceTimersByTimeAsync(0)
  const [dialog] = openDialogs
  if (dialog?.kind === 'modal') dialog.answer(answer)
  await asked
  return dialog !== undefined
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01T08:00:00Z') })
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.clearAllMocks()
  storage.removeItem('review_prompt_data')
  testFlight.on = false
  phone('Android')
})
afterEach(() => void vi.useRealTimers())

const engage = () => (['launch', 'launch', 'favorite'] as const).forEach(event => reviewPrompt.record(event))

test('asks after two launches and one activity, and then pauses', async () => {
  reviewPrompt.record('favorite')
  reviewPrompt.record('launch')
  expect(await isAsked()).toBe(false)
  reviewPrompt.record('launch')
  expect(await isAsked()).toBe(true)
  pass(6.9)
  expect(await isAsked()).toBe(false)
  pass(0.1)
  expect(await isAsked(true)).toBe(true)
  expect(appRating.openAppstore).toHaveBeenCalledWith({ androidPkg: 'com.tesmira.app' })
  pass(179.9)
  expect(await isAsked()).toBe(false)
  pass(0.1)
  expect(await isAsked()).toBe(true)
})

test.each([
  ['Google Play', 'en-GB', 'gb', 90],
  ['Google Play, without a word from the system', '', '', 90],
  ['another store', 'zh-CN', 'CN', 365],
  ['another store', 'en-SG', 'SG', 365],
])('a phone of %s (%s) has three prompts in its window', async (_, language, region, days) => {
  phone('Android', language, region)
  engage()
  for (const pause of [0, 10, 10]) {
    pass(pause)
    expect(await isAsked()).toBe(true)
  }
  pass(days - 20)
  expect(await isAsked()).toBe(false)
  pass(0.1)
  expect(await isAsked()).toBe(true)
})

test('two screens that ask at once show one dialog', async () => {
  engage()
  void reviewPrompt.promptReview()
  void reviewPrompt.promptReview()
  await vi.advanceTimersByTimeAsync(0)
  expect(openDialogs).toHaveLength(1)
  openDialogs.splice(0)
})

test('on iPhones the system is asked, but not in a test build', async () => {
  phone('iOS')
  engage()
  testFlight.on = true
  await isAsked()
  expect(appRating.iosRequestReview).not.toHaveBeenCalled()
  expect(record()).toMatchObject({ reviewPromptShownCount: 0, reviewAttemptCount: 1 })

  testFlight.on = false
  pass(180)
  vi.mocked(appRating.iosRequestReview).mockRejectedValueOnce(new Error('busy'))
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  await isAsked()
  expect(record()).toMatchObject({ reviewPromptShownCount: 1, reviewAttemptCount: 1 })
  pass(7)
  await isAsked()
  expect(record()).toMatchObject({ reviewPromptShownCount: 2, guidePromptShownCount: 2, reviewAttemptCount: 2 })
})

test('a clock set back by a year does not silence the prompt for a year', async () => {
  engage()
  expect(await isAsked()).toBe(true)
  pass(-365)
  reviewPrompt.record('launch')
  expect(await isAsked()).toBe(false)
  pass(7)
  expect(await isAsked()).toBe(true)
})

test('the server can raise the thresholds, never lower the pause', async () => {
  const reply = (rules: object) => vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ rules })))
  engage()
  reply({ minFavoriteCount: 2, cooldownDays: 3 })
  await reviewPrompt.loadConfigFromServer('https://server.example/rating')
  expect(await isAsked()).toBe(false)
  reviewPrompt.record('favorite')
  expect(await isAsked()).toBe(true)
  pass(6)
  expect(await isAsked()).toBe(false)
  reply({})
  await reviewPrompt.loadConfigFromServer('https://server.example/rating')
})

test('an unknown event is named on the log and changes nothing', () => {
  engage()
  const before = record()
  const warn = vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  reviewPrompt.record('dance' as 'like')
  expect(warn).toHaveBeenCalledWith('[reviewPrompt] Unknown event:', 'dance')
  expect(record()).toEqual(before)
  expect(reviewPrompt.testScenario(['comment', 'dance']).testData.commentCount).toBe(1)
  expect(record()).toEqual(before)
})
