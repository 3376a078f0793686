import type { TextKey } from '@/locale/english'
import { t, translator } from '@/locale/translator'
import { formatNumber } from './numbers'

const KEYS = [
  ...(['piece', 'set', 'box', 'carton', 'pack', 'pair', 'dozen', 'kg', 'g', 'ton', 'ml', 'liter', 'm', 'cm', 'mm', 'm2', 'm3'] as const),
  ...(['yard', 'kwh', 'gallon', 'oz', 'acre', 'bushel', 'carat', 'barrel', 'blade', 'chains', 'ampere', 'combo', 'case'] as const),
]

/** What traded goods are counted in: the keys that the server knows, in the order in which forms offer them. @public */
export const UnitsConfig = KEYS.map(key => {
  const name = key === 'cm' ? 'centimeter' : key
  return { key, labelKey: `unit.${name}`, pluralKey: `unit_plural.${name}` } as const
})

/** "Box", or "Boxes" for more than one; a unit that is not in the table is called by its key. */
export function formatUnit(key: string | undefined, quantity: unknown = 1) {
  const unit = UnitsConfig.find(unit => unit.key === key)
  return unit ? t(Number(quantity) > 1 ? unit.pluralKey : unit.labelKey) : (key ?? '')
}

/** The text that goes with a number, which it may hold as `{count}`. Arabic has its plural from three to ten alone. */
export function pluralize(count: number, one: TextKey, more: TextKey) {
  const form = new Intl.PluralRules(translator.locale).select(count)
  return t((translator.locale === 'ar' ? form !== 'few' : form === 'one') ? one : more, { count: formatNumber(count) })
}

/** "7 days", "1 day". */
export const pluralizeWithCount = (count: number, one: TextKey, more: TextKey) => `${formatNumber(count)} ${pluralize(count, one, more).trim()}`

/** What the unit pickers of forms offer, called as after a quantity. */
export const getUnitOptions = (quantity?: unknown) => UnitsConfig.map(({ key }) => ({ key, label: formatUnit(key, quantity) }))

/** The same for `WheelPickerField`. */
export const getUnitChoices = (quantity?: unknown) => getUnitOptions(quantity).map(({ key, label }) => ({ value: key as string, title: label }))
