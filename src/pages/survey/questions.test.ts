import { expect, test } from 'vitest'
import {
  getQuestionLabel,
  getQuestionnaireSteps,
  getOptionTitle,
  translateSurveyValue,
} from '@/components/survey/questionnaire'
import { studentQuestionnaire } from './student/questions'
import { supplierQuestionnaire } from './supplier/questions'
import { getTraderSteps } from './trader/questions'

test('all questions and options of the questionnaires have texts', () => {
  const texts = [
    ...getTraderSteps(),
    ...getQuestionnaireSteps(supplierQuestionnaire),
    ...getQuestionnaireSteps(studentQuestionnaire),
  ].flatMap(({ title, description = '', fields = [], categories = [] }) => [
    title,
    description,
    ...fields.flatMap(field => [getQuestionLabel(field), ...(field.options ?? []).map(getOptionTitle)]),
    ...categories.flatMap(({ id, subCategories }) => [id, ...subCategories].map(translateSurveyValue)),
  ])
  expect([...new Set(texts)].filter(text => text.startsWith('survey.'))).toEqual([])
})
