import { expect, test } from 'vitest'
import { getMessage, translator, type Language, type MessageValues } from './translator'

test.each<[language: Language, key: string, values: MessageValues | undefined, text: unknown]>([
  ['de', 'index.home', undefined, 'Startseite'],
  ['zh-CN', 'scanGuide.step2.tips[0].text', undefined, '完整'],
  // a text without a German translation
  ['de', 'userMoney.totalRecharge', undefined, 'Total Recharge (Yuan)'],
  ['de', 'scanGuide.step2.tips[9].text', undefined, 'scanGuide.step2.tips[9].text'],
  // an empty text counts as a translation
  ['en', 'travelProductDetail.daySuffix', undefined, ''],
  ['zh-CN', 'travelProductDetail.daySuffix', undefined, '天'],
  ['en', 'no.such.key', { such: 1 }, 'no.such.key'],
  ['en', 'toString', undefined, 'toString'],
  ['en', 'usersOrderList.totalItems', { count: 3 }, 'Total 3 items'],
  ['en', 'usersOrderList.totalItems', undefined, 'Total {count} items'],
  ['en', 'usersOrderList.totalItems', {}, 'Total  items'],
  ['en', 'certStatus.descREJECTED', { reason: '$& {x}' }, 'Verification rejected: $& {x}'],
  ['en', 'buyerEdit.stepLabels', undefined, ['Company', 'Qualification', 'Contact', 'Review', 'Done']],
])('%s: %s with %o', async (language, key, values, text) => {
  await translator.setLocale(language)
  expect(getMessage(key, values)).toEqual(text)
})

test('the language requested last is used, whichever loads first', async () => {
  await translator.setLocale('de')
  await Promise.all([translator.setLocale('ar'), translator.setLocale('en')])
  expect([translator.locale, translator.t('index.home')]).toEqual(['en', 'Home'])
})
