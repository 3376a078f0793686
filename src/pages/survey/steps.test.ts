import { expect, test } from 'vitest'
import { translator } from '@/locale/translator'
import { answerOf, freshForm, inputOf, sentAnswer } from './answers'
import { buildSteps, isShown, resumeAt, type Answers } from './steps'

const steps = buildSteps()
const stepOf = (key: string) => steps.find(step => step.key === key)!
const shown = (answers: Answers) => steps.flatMap((step, index) => (isShown(step, answers) ? [index] : []))

test('every question and every option has its words', () => {
  const words = steps.flatMap(({ title, options }) => [title, ...options.map(option => option.title)])
  expect(words.filter(word => word.startsWith('survey.'))).toEqual([])
})

test.each<[string, Answers, number[]]>([
  ['nobody yet', {}, [0, 13, 14]],
  ['a trader', { identity: 'trader' }, [0, 3, 12, 13, 14]],
  ['a tourist who shops on a guided tour', { identity: 'tourist', tourist_interest: ['shop', 'car_with_guide'] }, [0, 1, 6, 7, 13, 14]],
  ['a student who shops, and turned trader', { identity: 'trader', student_focus: ['shop'] }, [0, 3, 5, 12, 13, 14]],
  ['a hotel', { identity: 'supplier', supplier_business: ['halal_friendly_accommodation'] }, [0, 9, 12, 13, 14]],
  ['a restaurant', { identity: 'supplier', supplier_business: ['halal_restaurant', 'other'] }, [0, 9, 11, 12, 13, 14]],
  ['who came with an older version', { identity: ['match'] }, [0, 8, 13, 14]],
])('%s is asked what concerns them', (_, answers, expected) => expect(shown(answers)).toEqual(expected))

test.each<[Answers, number]>([
  [{}, 0],
  [{ identity: 'trader' }, 3],
  [{ identity: 'trader', trader_focus: null }, 12],
  [{ identity: 'other', basicInfo: [], open: '' }, 0],
])('%j goes on at question %i', (answers, expected) => expect(resumeAt(steps, answers)).toBe(expected))

test.each<[string, unknown, unknown]>([
  ['identity', ['other', 'Imam'], ['other', 'Imam']],
  ['identity', 'tourist', ['tourist']],
  ['identity', 'match', ['match']],
  ['tourist_interest', ['food', 'gone', 'shop'], ['food', 'shop']],
  ['tourist_interest', ['gone'], ['gone']],
  ['open', ['Salam: all'], ['Salam: all']],
  ['contact_info', ['phone:,12345678', 'email:a@b.example', 'whatsapp:60,'], ['phone:86,12345678', 'email:a@b.example']],
  ['contact_info', ['skipped:true'], ['skipped:true']],
  ['travelDetail', { city: 'Xi’an', activities: ['mosque', 'gone'], priority: 'prayer' }, ['city:Xi’an', 'activities:mosque', 'priority:prayer']],
  ['travelDetail', ['city:Old: town', ':x', 'activities:'], ['city:Old: town']],
  ['basicInfo', ['fromCountry:MY', 'ageRange:7', 'channels:google,gone'], ['fromCountry:MY', 'channels:google']],
  ['basicInfo', null, []],
])('%s stored as %j is shown, and sent again, as %j', (key, stored, sent) => {
  const step = stepOf(key)
  expect(sentAnswer(step, { ...freshForm(), ...inputOf(step, stored) })).toEqual(sent)
})

test('an answer that was given in one language counts in another', async () => {
  const given = ['fromCountry:MY', 'channels:google,deepseek,wechat']
  for (const language of ['en', 'zh-CN'] as const) {
    await translator.setLocale(language)
    const step = buildSteps().find(({ key }) => key === 'basicInfo')!
    expect(sentAnswer(step, { ...freshForm(), ...inputOf(step, given) })).toEqual(given)
  }
  await translator.setLocale('en')
})

test('what is written beside "other" stays out of the answer that decides what is asked', () => {
  const form = { ...freshForm(), tourist_interest: { chosen: ['other'], other: 'shop' } }
  expect(answerOf(stepOf('tourist_interest'), form)).toEqual(['other'])
})
