import { expect, test } from 'vitest'
import { matchesSearch, splitAtMatches } from './search'

test.each([
  ['İade ve değişim', 'iade'],
  ['IĞDIR', 'ığdır'],
  ['Izmir', 'İZMİR'],
  ['Île-de-France', 'ile de'],
  ['Côte d’Ivoire', "cote-d'ivoire"],
  ['الإمارات العربية', 'الامارات'],
  ['مكة المكرمة', 'مكه'],
  ['مُحَمَّد', 'محمد'],
  ['ایران', 'ايران'],
  ['+٩٧١', '+971'],
  ['Xi’an', "xi'an"],
])('"%s" matches "%s", and vice versa', (text, typed) =>
  expect([matchesSearch(text, typed), matchesSearch(typed, text.slice(0, typed.length))]).toEqual([true, true]),
)

test.each(['روش‌های پرداخت', 'روش های پرداخت', 'روشهای پرداخت', 'روش '])('"روش‌های پرداخت" matches "%s"', typed => {
  expect(matchesSearch('روش‌های پرداخت', typed)).toBe(true)
})

test('different words do not match, nor do Hindi words without their vowel signs', () => {
  expect([
    matchesSearch('İade', 'idea'),
    matchesSearch('Oman', 'O man'),
    matchesSearch('किताब', 'कतब'),
    matchesSearch('किताब', 'किता'),
  ]).toEqual([false, false, false, true])
})

test.each([
  ['We take PayPal, paypal alone', 'PAYPAL', ['We take ', 'PayPal', ', ', 'paypal', ' alone']],
  ['Really (or not)?', '(or not)?', ['Really ', '(or not)?', '']],
  ['İade: İADE edilir 😊', 'iade', ['', 'İade', ': ', 'İADE', ' edilir 😊']],
  ['في الإِماراتِ اليوم', 'الامارات', ['في ', 'الإِماراتِ', ' اليوم']],
  ['Café 한국, 한국', '한국', ['Café ', '한국', ', ', '한국', '']],
  ['با روش‌های پرداخت', 'روش های', ['با ', 'روش‌های', ' پرداخت']],
  ['Nothing here', '', ['Nothing here']],
])('in "%s", the matches of "%s" keep their spelling', (text, typed, parts) =>
  expect(splitAtMatches(text, typed)).toEqual(parts),
)
