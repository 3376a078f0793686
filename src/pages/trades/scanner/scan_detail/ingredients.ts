import type { ScannedIngredient } from '@/api/scanner'
import { t, translateValue } from '@/locale/translator'

/** Other names that the server uses for source categories, with the names that have a translation. */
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
export const getSourceCategoryLabel = (type = '') =>
  translateValue('scanDetail.sourceCategory', SOURCE_ALIASES[type.toLowerCase()] ?? type.toUpperCase()) ??
  (type || t('scanDetail.sourceCategory.UNKNOWN'))

const MAX_EXPLANATION_LENGTH = 20

/** Truncates an explanation to fit into the table. Returns "-" if there is none. */
export const truncateExplanation = (text = '') =>
  text.length > MAX_EXPLANATION_LENGTH ? `${text.slice(0, MAX_EXPLANATION_LENGTH)}...` : text || '-'

/**
 * Returns the code with which the details of an ingredient can be loaded; without one, its printed name, or an empty
 * string.
 */
export const getIngredientCode = ({ code, ingredientCode, origin }: ScannedIngredient) =>
  code || ingredientCode || origin?.trim() || ''

/** Removes rows with the same name and the same verdict as an earlier row. */
export function removeDuplicateIngredients(rows: ScannedIngredient[]) {
  const seenKeys = new Set<string>()
  return rows.filter(({ origin = '', halalStatus }) => {
    const name = origin.trim().toLowerCase()
    const key = `${halalStatus} ${name}`
    if (name && seenKeys.has(key)) return false
    seenKeys.add(key)
    return true
  })
}
