import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { productTitle } from './productTitle'
import { showSteps, timetable, type Step } from './steps'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const { signal } = new AbortController()
const after = (ms: number, answer: () => unknown) => new Promise(resolve => setTimeout(resolve, ms)).then(answer)
const shares = (steps: Step[]) => steps.map(({ progress }) => Math.round(progress))

test('the steps wait at their end for a slow answer, and run there in under a second once there is one', async () => {
  const steps: Step[] = []
  let answer: unknown
  void showSteps(
    after(60_000, () => 'found'),
    step => steps.push(step),
    signal,
  ).then(found => (answer = found))
  await vi.advanceTimersByTimeAsync(59_000)
  expect(shares(steps)).toEqual([0, 6, 12, 18, 25, 33, 40, 48, 57, 65, 72, 78, 85, 92, 98])
  expect([steps.at(-1)!.text, answer]).toEqual(['scanner.calculatingConfidence', undefined])
  await vi.advanceTimersByTimeAsync(1000)
  expect(answer).toBe('found')

  steps.length = 0
  void showSteps(
    after(2000, () => 'at once'),
    step => steps.push(step),
    signal,
  ).then(found => (answer = found))
  await vi.advanceTimersByTimeAsync(2999)
  expect([answer, steps.length]).toEqual(['at once', 15])
})

test('a failure ends the steps at once, and so does a photo that is taken away', async () => {
  const steps: Step[] = []
  const refused = expect(
    showSteps(
      after(100, () => Promise.reject('Too dark')),
      step => steps.push(step),
      signal,
    ),
  ).rejects.toThrow('Too dark')
  await vi.advanceTimersByTimeAsync(100)
  await refused

  const control = new AbortController()
  const givenUp = expect(showSteps(Promise.resolve(), step => steps.push(step), control.signal)).rejects.toThrow('abort')
  control.abort()
  await vi.advanceTimersByTimeAsync(5000)
  await givenUp
  expect(steps).toHaveLength(2)
})

test('the steps stray from their times, but not all to one side', () => {
  const lasting = (random: () => number) => timetable(random).reduce((sum, { ms }) => sum + ms, 0)
  // every step is 1750 ms too long, or 1250 ms too short, until the next ones compensate for it
  expect(lasting(() => 0.75)).toBeCloseTo(23_800 + 1750 * (1 + 0.7 + 0.7 + 0.7 + 1) + 14 * 100)
  expect(lasting(() => 0.25)).toBeCloseTo(23_800 - 1250 * (1 + 1 + 1.3 + 1.3 + 1) - 14 * 100)
})

test.each([
  ['いちごグミ', ' Strawberry Gummies ', 'いちごグミ (Strawberry Gummies)'],
  ['いちごグミ', '  ', 'いちごグミ'],
  [undefined, 'Strawberry Gummies', 'Strawberry Gummies'],
  [' ', undefined, 'Food Packaging'],
])('a package printed %j and translated %j is called %s', (original, translated, title) => {
  expect(productTitle({ original: { productName: original }, translated: { productName: translated } })).toBe(title)
})
