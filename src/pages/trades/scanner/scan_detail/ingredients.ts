import type { IngredientRow } from '@/api/scanner'
import { t, translateValue } from '@/locale/translator'

/** Alternative names of sources. */
const SOURCE_ALIASES: Record<string, string> = {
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

/** Returns the translated source category of an ingredient. */
export const categoryText = (type = '') =>
  translateValue('scanDetail.sourceCategory', SOURCE_ALIASES[type.toLowerCase()] ?? type.toUpperCase()) ?? (type || t('scanDetail.sourceCategory.UNKNOWN'))

const MAX_TEXT_LENGTH = 20

/** Truncates long explanations: the ingredient page shows the full text. */
export const shortened = (text = '') => (text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}...` : text || '-')

/** Returns the code that identifies an ingredient on the server. */
export const codeOf = ({ code, ingredientCode, origin }: IngredientRow) => code || ingredientCode || origin?.trim() || ''

/** Removes duplicate names, but keeps rows whose verdicts differ. */
export function distinctIngredients(rows: IngredientRow[]) {
  const seenKeys = new Set<string>()
  return rows.filter(({ origin = '', halalStatus }) => {
    const name = origin.trim().toLowerCase()
    const key = `${halalStatus} ${name}`
    if (name && seenKeys.has(key)) return false
    seenKeys.add(key)
    return true
  })
}
