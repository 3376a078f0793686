import { expect, test } from 'vitest'
import { comprehensiveScore, goodness, levelsOf, levelText, type Aspect } from './health'

const ASPECTS: Aspect[] = ['healthLevel', 'processingLevel', 'allergenRiskLevel', 'calorieLevel', 'nutrientLevel']

test.each([
  ['the best', [1, 1, 1, 1, 5], [5, 5, 5, 5, 5], '0.0'],
  ['the worst', [5, 5, 5, 5, 1], [1, 1, 1, 1, 1], '4.0'],
  ['one bad level alone', [5, undefined, 0, undefined, undefined], [1, 0, 0, 0, 0], '0.8'],
  ['levels that do not exist', [7, -1, 2.5, 3, 6], [0, 0, 0, 3, 0], '0.4'],
])('%s', (_, levels, values, score) => {
  const found = ASPECTS.map((aspect, index) => goodness(aspect, levels[index]))
  expect([found, comprehensiveScore(found)]).toEqual([values, score])
})

test('levels are told in words, and those without one are unknown', () => {
  const levels = levelsOf({ halalStatus: 'halal', healthLevel: 2, calorieLevel: 9, nutrientLevel: 0, processingLevel: 4 })
  expect(levels.map(({ label, text }) => `${label}: ${text}`)).toEqual(['Health Index: Healthy', 'Calorie: Unknown', 'Naturalness: Processed'])
  expect(levelText('allergenRiskLevel', 1)).toBe('Negligible')
})
