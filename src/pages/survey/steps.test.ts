import { expect, test } from 'vitest'
import { validatePhone } from '@/components/form/phone'
import { translator } from '@/locale/translator'
import { toAnswer, getInitialValues, toFormValues, toRequestAnswer } from './answers'
import { buildSteps, isStepVisible, findFirstUnansweredIndex, type SurveyAnswers } from './steps'

const steps = buildSteps()
const getStep = (key: string) => steps.find(step => step.key === key)!
const getVisibleIndexes = (answers: SurveyAnswers) =>
  steps.flatMap((step, index) => (isStepVisible(step, answers) ? [index] : []))

test('every question and every option has a text', () => {
  const texts = steps.flatMap(({ title, options }) => [title, ...options.map(option => option.title)])
  expect(texts.filter(text => text.startsWith('survey.'))).toEqual([])
})

test.each<[string, SurveyAnswers, number[]]>([
  ['a new user', {}, [0, 13, 14]],
  ['a trader', { identity: 'trader' }, [0, 3, 12, 13, 14]],
  [
    'a tourist who shops on a guided tour',
    { identity: 'tourist', tourist_interest: ['shop', 'car_with_guide'] },
    [0, 1, 6, 7, 13, 14],
  ],
  ['a student who shops, and is now a trader', { identity: 'trader', student_focus: ['shop'] }, [0, 3, 5, 12, 13, 14]],
  ['a hotel', { identity: 'supplier', supplier_business: ['halal_friendly_accommodation'] }, [0, 9, 12, 13, 14]],
  ['a restaurant', { identity: 'supplier', supplier_business: ['halal_restaurant', 'other'] }, [0, 9, 11, 12, 13, 14]],
  ['a user with answers from an older version', { identity: ['match'] }, [0, 8, 13, 14]],
])('the survey shows only the relevant questions to %s', (_, answers, expected) =>
  expect(getVisibleIndexes(answers)).toEqual(expected),
)

test.each<[SurveyAnswers, number]>([
  [{}, 0],
  [{ identity: 'trader' }, 3],
  [{ identity: 'trader', trader_focus: null }, 12],
  [{ identity: 'other', basicInfo: [], open: '' }, 0],
])('with the saved answers %j, the survey continues at step %i', (answers, expected) =>
  expect(findFirstUnansweredIndex(steps, answers)).toBe(expected),
)

test.each<[string, unknown, unknown]>([
  ['identity', ['other', 'Imam'], ['other', 'Imam']],
  ['identity', 'tourist', ['tourist']],
  ['identity', 'match', ['match']],
  ['tourist_interest', ['food', 'gone', 'shop'], ['food', 'shop']],
  ['tourist_interest', ['gone'], ['gone']],
  ['open', ['Salam: all'], ['Salam: all']],
  [
    'contact_info',
    ['phone:,12345678', 'email:a@b.example', 'whatsapp:60,'],
    ['phone:86,12345678', 'email:a@b.example'],
  ],
  ['contact_info', ['skipped:true'], ['skipped:true']],
  [
    'travelDetail',
    { city: 'Xi’an', activities: ['mosque', 'gone'], priority: 'prayer' },
    ['city:Xi’an', 'activities:mosque', 'priority:prayer'],
  ],
  ['travelDetail', ['city:Old: town', ':x', 'activities:'], ['city:Old: town']],
  ['basicInfo', ['fromCountry:MY', 'ageRange:7', 'channels:google,gone'], ['fromCountry:MY', 'channels:google']],
  ['basicInfo', null, []],
])('in the step %s, the saved answer %j is submitted as %j', (key, saved, sent) => {
  const step = getStep(key)
  expect(toRequestAnswer(step, { ...getInitialValues(), ...toFormValues(step, saved) })).toEqual(sent)
})

test('options selected in one language stay selected in another', async () => {
  const saved = ['fromCountry:MY', 'channels:google,deepseek,wechat']
  for (const language of ['en', 'zh-CN'] as const) {
    await translator.setLocale(language)
    const step = buildSteps().find(({ key }) => key === 'basicInfo')!
    expect(toRequestAnswer(step, { ...getInitialValues(), ...toFormValues(step, saved) })).toEqual(saved)
  }
  await translator.setLocale('en')
})

test('text entered for "other" does not count as a selected option', () => {
  const form = { ...getInitialValues(), tourist_interest: { chosen: ['other'], other: 'shop' } }
  expect(toAnswer(getStep('tourist_interest'), form)).toEqual(['other'])
})

test('phone numbers need eight digits, or seven in countries such as Brunei, and must be single ones', () => {
  expect(['60,12345678', '673,7123456'].map(validatePhone)).toEqual([false, false])
  expect(validatePhone('60,1234567')).toBe('Phone number must be at least 8 digits')
  expect(validatePhone('673,712345')).toBe('Phone number must be at least 7 digits')
  expect(['60,2161 8888 / 8889', '966,0501234567 - 0557654321'].map(validatePhone)).not.toContain(false)
})
