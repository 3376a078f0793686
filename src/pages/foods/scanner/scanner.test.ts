import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createProgressSteps, showAnalysisProgress, type AnalysisProgress } from './analysisProgress'
import { productTitle } from './productTitle'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const { signal } = new AbortController()
const resolveAfter = (ms: number, getResult: () => unknown) =>
  new Promise(resolve => setTimeout(resolve, ms)).then(getResult)
const getPercents = (steps: AnalysisProgress[]) => steps.map(({ percent }) => Math.round(percent))

test('the progress waits at its last step for a slow analysis, and ends within a second after a fast one', async () => {
  const steps: AnalysisProgress[] = []
  let result: unknown
  void showAnalysisProgress(
    resolveAfter(60_000, () => 'found'),
    step => steps.push(step),
    signal,
  ).then(value => (result = value))
  await vi.advanceTimersByTimeAsync(59_000)
  expect(getPercents(steps)).toEqual([0, 6, 12, 18, 25, 33, 40, 48, 57, 65, 72, 78, 85, 92, 98])
  expect([steps.at(-1)!.text, result]).toEqual(['scanner.calculatingConfidence', undefined])
  await vi.advanceTimersByTimeAsync(1000)
  expect(result).toBe('found')

  steps.length = 0
  void showAnalysisProgress(
    resolveAfter(2000, () => 'at once'),
    step => steps.push(step),
    signal,
  ).then(value => (result = value))
  await vi.advanceTimersByTimeAsync(2999)
  expect([result, steps.length]).toEqual(['at once', 15])
})

test('the progress ends immediately if the analysis fails or is aborted', async () => {
  const steps: AnalysisProgress[] = []
  const failedAnalysis = expect(
    showAnalysisProgress(
      resolveAfter(100, () => Promise.reject('Too dark')),
      step => steps.push(step),
      signal,
    ),
  ).rejects.toThrow('Too dark')
  await vi.advanceTimersByTimeAsync(100)
  await failedAnalysis

  const controller = new AbortController()
  const abortedAnalysis = expect(
    showAnalysisProgress(Promise.resolve(), step => steps.push(step), controller.signal),
  ).rejects.toThrow('abort')
  controller.abort()
  await vi.advanceTimersByTimeAsync(5000)
  await abortedAnalysis
  expect(steps).toHaveLength(2)
})

test('random offsets of the phases are scaled if the total duration deviates too much from the plan', () => {
  const getTotalDuration = (random: () => number) =>
    createProgressSteps(random).reduce((sum, { durationMs }) => sum + durationMs, 0)
  // each phase is 1750 ms longer or 1250 ms shorter than planned, scaled by 0.7 or 1.3; each of the 14 steps is 100 ms
  // longer or shorter
  expect(getTotalDuration(() => 0.75)).toBeCloseTo(23_800 + 1750 * (1 + 0.7 + 0.7 + 0.7 + 1) + 14 * 100)
  expect(getTotalDuration(() => 0.25)).toBeCloseTo(23_800 - 1250 * (1 + 1 + 1.3 + 1.3 + 1) - 14 * 100)
})

test.each([
  ['いちごグミ', ' Strawberry Gummies ', 'いちごグミ (Strawberry Gummies)'],
  ['いちごグミ', '  ', 'いちごグミ'],
  [undefined, 'Strawberry Gummies', 'Strawberry Gummies'],
  [' ', undefined, 'Food Packaging'],
])('the title of a product with the name %j and the translation %j is %s', (original, translated, title) => {
  expect(productTitle({ original: { productName: original }, translated: { productName: translated } })).toBe(title)
})
