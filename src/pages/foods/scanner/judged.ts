import type { VerdictLabels } from '@/components/verdict/verdictCounts'

/** What the verdicts on a package's ingredients are called. */
export const packageWords: VerdictLabels = { halal: 'scanner.halal', doubt: 'scanner.doubt', haram: 'scanner.haram', unknown: 'ingredientDetail.halalStatusText.unknown' }

/** What a verdict is called that was given from a photo, for a dish or a restaurant. */
export const judgedWords: VerdictLabels = {
  halal: 'scanner.halal',
  doubt: 'scanner.questionableProduct',
  haram: 'scanner.nonHalal',
  unknown: 'ingredientDetail.halalStatusText.unknown',
}
