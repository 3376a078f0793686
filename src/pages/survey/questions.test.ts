import { expect, test } from 'vitest'
import { labelOf, stepsOf, titleOf, wordFor } from '@/components/survey/questionnaire'
import { student } from './student/questions'
import { supplier } from './supplier/questions'
import { traderSteps } from './trader/questions'

test('the questionnaires have words for all that they ask', () => {
  const words = [...traderSteps(), ...stepsOf(supplier), ...stepsOf(student)].flatMap(({ title, description = '', fields = [], categories = [] }) => [
    title,
    description,
    ...fields.flatMap(field => [labelOf(field), ...(field.options ?? []).map(titleOf)]),
    ...categories.flatMap(({ id, subCategories }) => [id, ...subCategories].map(wordFor)),
  ])
  expect([...new Set(words)].filter(word => word.startsWith('survey.'))).toEqual([])
})
