import { expect, test } from 'vitest'
import type { ScannedIngredient } from '@/api/scanner'
import {
  getIngredientCode,
  getSourceCategoryLabel,
  removeDuplicateIngredients,
  truncateExplanation,
} from './ingredients'
import { toNutrients, toPieSlices } from './nutrition'

test('duplicate ingredients are removed, unless their verdicts differ or they have no name', () => {
  const rows: ScannedIngredient[] = [
    { origin: 'Gelatin', halalStatus: 'haram', code: 'a' },
    { origin: ' GELATIN ', halalStatus: 'haram', code: 'b' },
    { origin: 'gelatin', halalStatus: 'halal', code: 'c' },
    { halalStatus: 'halal', ingredientCode: 'd' },
    { origin: ' ', halalStatus: 'halal' },
  ]
  expect(removeDuplicateIngredients(rows).map(getIngredientCode)).toEqual(['a', 'c', 'd', ''])
})

test.each([
  ['FERMENTED', 'Fermentation Product'],
  ['non_slaughter_animal', 'Animal'],
  ['additive_plant_synth', 'Plant/Chemical Additive'],
  ['alcohol', 'High Risk/Unknown Risk'],
  ['', 'Unknown'],
  ['Moon dust', 'Moon dust'],
  ['constructor', 'constructor'],
])('the label of the source "%s" is "%s"', (type, text) => expect(getSourceCategoryLabel(type)).toBe(text))

test('explanations are truncated after 20 characters, and missing ones are shown as "-"', () => {
  expect(['12345678901234567890', '123456789012345678901', '', undefined].map(truncateExplanation)).toEqual([
    '12345678901234567890',
    '12345678901234567890...',
    '-',
    '-',
  ])
})

test('nutrients are sorted by percentage, and get their colours in the original order', () => {
  const facts = [
    { name: 'sodium', value: '1,640 mg', nutritionPercent: 4.9 },
    { name: 'protein', value: '9', unit: 'g' },
    { name: 'fat', value: '17,5', unit: 'g', nutritionPercent: 12.5 },
    { name: 'omega_3', value: 'some', nutritionPercent: 150 },
    { value: '0,125', nutritionPercent: 12.5 },
    { name: 'salt', value: '2', unit: 'pinches', nutritionPercent: 0 },
  ]
  expect(toNutrients(facts)).toEqual([
    { name: 'omega_3', amount: '0g', percent: 100, colour: 'var(--chart-3)' },
    { name: 'Fat', amount: '17.5g', percent: 12.5, colour: 'var(--chart-2)' },
    { name: 'Unknown Nutrition', amount: '0.125', percent: 12.5, colour: 'var(--chart-4)' },
    { name: 'Sodium', amount: '1640mg', percent: 4.9, colour: 'var(--chart-1)' },
  ])
})

test.each([
  [
    [20, 10],
    [0.2, 0.1],
  ],
  [
    [60, 50, 10],
    [0.5, 50 / 120, 10 / 120],
  ],
])('the pie slices for %j percent have the shares %j', (percents, shares) => {
  const slices = toPieSlices(percents.map(percent => ({ name: '', amount: '', colour: '', percent })))
  expect(slices.map(({ share }) => share)).toEqual(shares)
  expect(slices.map(({ label }) => label)).toEqual(percents.map(percent => `${percent}%`))
})
