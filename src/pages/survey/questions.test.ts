import { expect, test } from 'vitest'
import { getQuestionLabel, getQuestionnaireSteps, getOptionTitle, translateValue } from '@/components/survey/questionnaire'
import { student } from './student/questions'
import { supplier } from './supplier/questions'
import { traderSteps } from './trader/questions'

test('the questionnaires have words for all that they ask', () => {
  const words = [...traderSteps(), ...getQuestionnaireSteps(supplier), ...getQuestionnaireSteps(student)].flatMap(({ title, description = '', fields = [], categories = [] }) => [
    title,
    description,
    ...fields.flatMap(field => [getQuestionLabel(field), ...(field.options ?? []).map(getOptionTitle)]),
    ...categories.flatMap(({ id, subCategories }) => [id, ...subCategories].map(translateValue)),
  ])
  expect([...new Set(words)].filter(word => word.startsWith('survey.'))).toEqual([])
})
