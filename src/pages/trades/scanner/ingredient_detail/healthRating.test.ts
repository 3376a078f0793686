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

test('levels are shown with a text, which is "Unknown" for invalid levels, and with as many bars as it says', () => {
  const levels = [
    { healthLevel: 1, calorieLevel: 1, nutrientLevel: 1, processingLevel: 4, allergenRiskLevel: 4 },
    { healthLevel: 4, calorieLevel: 9, nutrientLevel: 0, allergenRiskLevel: 2 },
  ].flatMap(ingredient => getHealthLevels({ halalStatus: 'halal', ...ingredient }))
  expect(levels.map(({ label, text, bars }) => `${label}: ${text} ${bars}`)).toEqual([
    'Health Index: Very Healthy 5',
    'Calorie: Very Low 1',
    'Nutrient Level: Very Low 1',
    'Naturalness: Processed 2',
    'Allergen Risk: High 4',
    'Health Index: Less Healthy 2',
    'Calorie: Unknown 0',
    'Allergen Risk: Low 2',
  ])
  expect(getHealthLevelLabel('allergenRiskLevel', 1)).toBe('Negligible')
})
