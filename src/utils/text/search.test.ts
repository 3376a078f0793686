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
])('"%s" is found by "%s", and the other way round', (text, typed) => expect([matchesSearch(text, typed), matchesSearch(typed, text.slice(0, typed.length))]).toEqual([true, true]))

test('other words are not found, nor are those of Hindi without their vowels', () => {
  expect([matchesSearch('İade', 'idea'), matchesSearch('किताब', 'कतब'), matchesSearch('किताब', 'किता')]).toEqual([false, false, true])
})

test.each([
  ['We take PayPal, paypal alone', 'PAYPAL', ['We take ', 'PayPal', ', ', 'paypal', ' alone']],
  ['Really (or not)?', '(or not)?', ['Really ', '(or not)?', '']],
  ['İade: İADE edilir 😊', 'iade', ['', 'İade', ': ', 'İADE', ' edilir 😊']],
  ['في الإِماراتِ اليوم', 'الامارات', ['في ', 'الإِماراتِ', ' اليوم']],
  ['Café 한국, 한국', '한국', ['Café ', '한국', ', ', '한국', '']],
  ['Nothing here', '', ['Nothing here']],
])('"%s" marks "%s" as it is written', (text, typed, parts) => expect(splitAtMatches(text, typed)).toEqual(parts))
