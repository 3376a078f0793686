import type { VerdictTextKeys } from '@/components/verdict/verdictCounts'

/** Labels for the verdict on a single ingredient. */
export const ingredientVerdictLabels: VerdictTextKeys = {
  halal: 'scanner.halal',
  doubt: 'scanner.doubt',
  haram: 'scanner.haram',
  unknown: 'ingredientDetail.halalStatusText.unknown',
}

/** Labels for the verdict on a whole product, dish or restaurant. */
export const overallVerdictLabels: VerdictTextKeys = {
  halal: 'scanner.halal',
  doubt: 'scanner.questionableProduct',
  haram: 'scanner.nonHalal',
  unknown: 'ingredientDetail.halalStatusText.unknown',
}
