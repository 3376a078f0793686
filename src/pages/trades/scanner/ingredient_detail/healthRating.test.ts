import { expect, test } from 'vitest'
import {
  comprehensiveScore,
  getHealthLevels,
  getHealthLevelLabel,
  toHealthRating,
  type HealthAspect,
} from './healthRating'

const ASPECTS: HealthAspect[] = ['healthLevel', 'processingLevel', 'allergenRiskLevel', 'calorieLevel', 'nutrientLevel']

test.each([
  ['the best levels', [1, 1, 1, 1, 5], [5, 5, 5, 5, 5], '0.0'],
  ['the worst levels', [5, 5, 5, 5, 1], [1, 1, 1, 1, 1], '4.0'],
  ['one bad level, with the others missing', [5, undefined, 0, undefined, undefined], [1, 0, 0, 0, 0], '0.8'],
  ['invalid levels', [7, -1, 2.5, 3, 6], [0, 0, 0, 3, 0], '0.4'],
])('the ratings and the score of %s', (_, levels, ratings, score) => {
  const results = ASPECTS.map((aspect, index) => toHealthRating(aspect, levels[index]))
  expect([results, comprehensiveScore(results)]).toEqual([ratings, score])
})

test('levels are shown with a label, which is "Unknown" for invalid levels', () => {
  const levels = getHealthLevels({
    halalStatus: 'halal',
    healthLevel: 2,
    calorieLevel: 9,
    nutrientLevel: 0,
    processingLevel: 4,
  })
  expect(levels.map(({ label, text }) => `${label}: ${text}`)).toEqual([
    'Health Index: Healthy',
    'Calorie: Unknown',
    'Naturalness: Processed',
  ])
  expect(getHealthLevelLabel('allergenRiskLevel', 1)).toBe('Negligible')
})
