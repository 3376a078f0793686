import type { VerdictLabels } from '@/components/verdict/verdictCounts'

/** Labels of the verdicts on packaged ingredients. */
export const packageWords: VerdictLabels = { halal: 'scanner.halal', doubt: 'scanner.doubt', haram: 'scanner.haram', unknown: 'ingredientDetail.halalStatusText.unknown' }

/** Labels of the verdicts on dishes and restaurants, which are based on a photo. */
export const judgedWords: VerdictLabels = {
  halal: 'scanner.halal',
  doubt: 'scanner.questionableProduct',
  haram: 'scanner.nonHalal',
  unknown: 'ingredientDetail.halalStatusText.unknown',
}
