import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appRating } from '@/platform/rating'
import { getSystemInfo } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import { openDialogs } from '@/utils/screen/dialogs'
import { reviewPrompt } from './reviewPrompt'

const DAY = 86_400_000

vi.mock('@/platform/system', () => ({ getSystemInfo: vi.fn(), isNativeApp: false }))
const testFlight = vi.hoisted(() => ({ isActive: false }))
vi.mock('@/platform/rating', () => ({
  appRating: { openAppstore: vi.fn(async () => {}), iosRequestReview: vi.fn(async () => {}), review: vi.fn() },
  isTestFlight: async () => testFlight.isActive,
}))

const mockPhone = (osName: string, language = 'en-GB', region = language.split('-')[1] ?? '') =>
  vi.mocked(getSystemInfo).mockReturnValue({ osName, language, region } as ReturnType<typeof getSystemInfo>)
const getRecord = () => storage.getItem('review_prompt_data') || undefined
const advanceDays = (days: number) => vi.setSystemTime(Date.now() + days * DAY)

/** Triggers the prompt, answers its dialog, and returns whether there was one. */
async function triggerPrompt(answer = false) {
  const prompting = reviewPrompt.promptReview()
  await vi.advanceTimersByTimeAsync(0)
  const [dialog] = openDialogs
  if (dialog?.kind === 'modal') dialog.answer(answer)
  await prompting
  return dialog !== undefined
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01T08:00:00Z') })
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.clearAllMocks()
  storage.removeItem('review_prompt_data')
  testFlight.isActive = false
  mockPhone('Android')
})
afterEach(() => void vi.useRealTimers())

const recordEnoughEvents = () =>
  (['launch', 'launch', 'favorite'] as const).forEach(event => reviewPrompt.record(event))

test('the prompt is shown after two launches and one activity, and then pauses', async () => {
  reviewPrompt.record('favorite')
  reviewPrompt.record('launch')
  expect(await triggerPrompt()).toBe(false)
  reviewPrompt.record('launch')
  expect(await triggerPrompt()).toBe(true)
  advanceDays(6.9)
  expect(await triggerPrompt()).toBe(false)
  advanceDays(0.1)
  expect(await triggerPrompt(true)).toBe(true)
  expect(appRating.openAppstore).toHaveBeenCalledWith({ androidPkg: 'com.tesmira.app' })
  advanceDays(179.9)
  expect(await triggerPrompt()).toBe(false)
  advanceDays(0.1)
  expect(await triggerPrompt()).toBe(true)
})

test.each([
  ['Google Play', 'en-GB', 'gb', 90],
  ['Google Play by default', '', '', 90],
  ['another store', 'zh-CN', 'CN', 365],
  ['another store', 'en-SG', 'SG', 365],
])(
  'with %s (language "%s", region "%s"), the prompt is shown at most three times in %d days',
  async (_, language, region, days) => {
    mockPhone('Android', language, region)
    recordEnoughEvents()
    for (const pause of [0, 10, 10]) {
      advanceDays(pause)
      expect(await triggerPrompt()).toBe(true)
    }
    advanceDays(days - 20)
    expect(await triggerPrompt()).toBe(false)
    advanceDays(0.1)
    expect(await triggerPrompt()).toBe(true)
  },
)

test('two simultaneous prompts open only one dialog', async () => {
  recordEnoughEvents()
  void reviewPrompt.promptReview()
  void reviewPrompt.promptReview()
  await vi.advanceTimersByTimeAsync(0)
  expect(openDialogs).toHaveLength(1)
  openDialogs.splice(0)
})

test('iPhones show the system’s rating dialog, but not in a TestFlight build', async () => {
  mockPhone('iOS')
  recordEnoughEvents()
  testFlight.isActive = true
  await triggerPrompt()
  expect(appRating.iosRequestReview).not.toHaveBeenCalled()
  expect(getRecord()).toMatchObject({ reviewPromptShownCount: 0, reviewAttemptCount: 1 })

  testFlight.isActive = false
  advanceDays(180)
  vi.mocked(appRating.iosRequestReview).mockRejectedValueOnce(new Error('busy'))
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  await triggerPrompt()
  expect(getRecord()).toMatchObject({ reviewPromptShownCount: 1, reviewAttemptCount: 1 })
  advanceDays(7)
  await triggerPrompt()
  expect(getRecord()).toMatchObject({ reviewPromptShownCount: 2, guidePromptShownCount: 2, reviewAttemptCount: 2 })
})

test('setting the clock back by a year does not block the prompt for a year', async () => {
  recordEnoughEvents()
  expect(await triggerPrompt()).toBe(true)
  advanceDays(-365)
  reviewPrompt.record('launch')
  expect(await triggerPrompt()).toBe(false)
  advanceDays(7)
  expect(await triggerPrompt()).toBe(true)
})

test('the server can require more events, but not shorten the pause', async () => {
  const mockServerRules = (rules: object) => vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ rules })))
  recordEnoughEvents()
  mockServerRules({ minFavoriteCount: 2, cooldownDays: 3 })
  await reviewPrompt.loadConfigFromServer('https://server.example/rating')
  expect(await triggerPrompt()).toBe(false)
  reviewPrompt.record('favorite')
  expect(await triggerPrompt()).toBe(true)
  advanceDays(6)
  expect(await triggerPrompt()).toBe(false)
  mockServerRules({})
  await reviewPrompt.loadConfigFromServer('https://server.example/rating')
})

test('an unknown event is logged and not counted', () => {
  recordEnoughEvents()
  const before = getRecord()
  const warn = vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  reviewPrompt.record('dance' as 'like')
  expect(warn).toHaveBeenCalledWith('[reviewPrompt] Unknown event:', 'dance')
  expect(getRecord()).toEqual(before)
  expect(reviewPrompt.testScenario(['comment', 'dance']).testData.commentCount).toBe(1)
  expect(getRecord()).toEqual(before)
})
