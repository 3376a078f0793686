import type { Verdict } from '@/api/verdict'
import type { TextKey } from '@/locale/english'

/** What a verdict is called that was given from a photo, for a dish or a restaurant. */
export const judgedWords: Record<Verdict, TextKey> = {
  halal: 'scanner.halal',
  doubt: 'scanner.questionableProduct',
  haram: 'scanner.nonHalal',
  unknown: 'ingredientDetail.halalStatusText.unknown',
}
