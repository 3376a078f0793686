import { afterAll, expect, test } from 'vitest'
import { LANGUAGES, translator } from '@/locale/translator'
import { pluralizeWithCount, formatUnit, getUnitOptions } from './units'

afterAll(() => translator.setLocale('en'))

test.each([
  ['kg', 1, 'Kg'],
  ['kg', 1.5, 'Kgs'],
  ['kg', 0, 'Kg'],
  ['box', '2', 'Boxes'],
  ['box', 'some', 'Box'],
  ['cm', 3, 'Centimeters'],
  ['crate', 3, 'crate'],
  ['KG', 3, 'KG'],
  [undefined, 3, ''],
])('the unit %s for a quantity of %s is "%s"', (key, quantity, label) => expect(formatUnit(key, quantity)).toBe(label))

test.each([
  ['en', '1 day', '2 days', '12 days'],
  ['de', '1 Tag', '2 Tage', '12 Tage'],
  ['ar', '1 يوم', '7 أيام', '12 يوم', '100 يوم'],
  ['fr-FR', '0 jour', '1 jour', '2 jours'],
  ['ru', '1 дн.', '2 дн.', '21 дн.'],
] as const)('counts have the right plural form in %s', async (language, ...texts) => {
  await translator.setLocale(language)
  expect(
    texts.map(text => pluralizeWithCount(parseInt(text), 'travelProductDetail.day', 'travelProductDetail.days')),
  ).toEqual(texts)
})

test('all thirty units have a different name in every language', async () => {
  for (const language of LANGUAGES) {
    await translator.setLocale(language)
    const labels = getUnitOptions().map(({ label }) => label)
    expect(new Set(labels).size, language).toBe(30)
  }
})
