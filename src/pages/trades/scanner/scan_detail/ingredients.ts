import type { IngredientRow } from '@/api/scanner'
import { t, translateValue } from '@/locale/translator'

/** Sources that go by the name of another. */
const ALSO_CALLED: Record<string, string> = {
  fermented: 'FERMENTATION',
  slaughter_animal: 'ANIMAL',
  non_slaughter_animal: 'ANIMAL',
  additive: 'ADDITIVE_UNKNOWN',
  flavor: 'COMPLEX_FLAVOR',
  alcohol: 'UNKNOWN_RISK',
  suspect: 'UNKNOWN_RISK',
  doubt: 'UNKNOWN_RISK',
  mashbooh: 'UNKNOWN_RISK',
  synthetic_non_animal: 'SYNTHETIC',
  synthetic_animal: 'SYNTHETIC',
  chemical: 'SYNTHETIC',
}

/** Where an ingredient comes from, in the reader's words. */
export const categoryText = (type = '') =>
  translateValue('scanDetail.sourceCategory', ALSO_CALLED[type.toLowerCase()] ?? type.toUpperCase()) ?? (type || t('scanDetail.sourceCategory.UNKNOWN'))

const SHOWN = 20

/** The beginning of a long explanation: its ingredient has the rest. */
export const shortened = (text = '') => (text.length > SHOWN ? `${text.slice(0, SHOWN)}...` : text || '-')

/** What the server knows an ingredient by. */
export const codeOf = ({ code, ingredientCode, origin }: IngredientRow) => code || ingredientCode || origin?.trim() || ''

/** Each printed name once; but one with two verdicts is two ingredients, and neither hides the other. */
export function distinctIngredients(rows: IngredientRow[]) {
  const known = new Set<string>()
  return rows.filter(({ origin = '', halalStatus }) => {
    const name = origin.trim().toLowerCase()
    const key = `${halalStatus} ${name}`
    if (name && known.has(key)) return false
    known.add(key)
    return true
  })
}
