import { afterAll, expect, test } from 'vitest'
import { LANGUAGES, translator } from '@/locale/translator'
import { formatUnit, getUnitOptions } from './units'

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
])('%s of %s is called "%s"', (key, quantity, label) => expect(formatUnit(key, quantity)).toBe(label))

test('a unit has a name in every language, and forms offer all thirty', async () => {
  for (const language of LANGUAGES) {
    await translator.setLocale(language)
    const labels = getUnitOptions().map(({ label }) => label)
    expect(new Set(labels).size, language).toBe(30)
  }
})
