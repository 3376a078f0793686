import type { TextKey } from '@/locale/english'
import { t, translator } from '@/locale/translator'
import { formatNumber } from './numbers'

const UNIT_KEYS = [
  ...([
    'piece',
    'set',
    'box',
    'carton',
    'pack',
    'pair',
    'dozen',
    'kg',
    'g',
    'ton',
    'ml',
    'liter',
    'm',
    'cm',
    'mm',
    'm2',
    'm3',
  ] as const),
  ...([
    'yard',
    'kwh',
    'gallon',
    'oz',
    'acre',
    'bushel',
    'carat',
    'barrel',
    'blade',
    'chains',
    'ampere',
    'combo',
    'case',
  ] as const),
]

/** The units of traded goods: the server's keys, in the order in which forms show them. @public */
export const UnitsConfig = UNIT_KEYS.map(key => {
  const name = key === 'cm' ? 'centimeter' : key
  return { key, labelKey: `unit.${name}`, pluralKey: `unit_plural.${name}` } as const
})

/** Returns the unit's name, "Box" or "Boxes" depending on the quantity. Unknown units are returned unchanged. */
export function formatUnit(key: string | undefined, quantity: unknown = 1) {
  const unit = UnitsConfig.find(unit => unit.key === key)
  return unit ? t(Number(quantity) > 1 ? unit.pluralKey : unit.labelKey) : (key ?? '')
}

/**
 * Returns the singular or the plural text for a count, which the text may contain as `{count}`. Arabic uses the plural
 * only from 3 to 10.
 */
export function pluralize(count: number, singular: TextKey, plural: TextKey) {
  const form = new Intl.PluralRules(translator.locale).select(count)
  return t((translator.locale === 'ar' ? form !== 'few' : form === 'one') ? singular : plural, {
    count: formatNumber(count),
  })
}

/** Returns the count with its text: "7 days", "1 day". */
export const pluralizeWithCount = (count: number, singular: TextKey, plural: TextKey) =>
  `${formatNumber(count)} ${pluralize(count, singular, plural).trim()}`

/** Returns the options of unit pickers, in singular or plural depending on the quantity. */
export const getUnitOptions = (quantity?: unknown) =>
  UnitsConfig.map(({ key }) => ({ key, label: formatUnit(key, quantity) }))

/** Like `getUnitOptions`, for `WheelPickerField`. */
export const getUnitChoices = (quantity?: unknown) =>
  getUnitOptions(quantity).map(({ key, label }) => ({ value: key as string, title: label }))
