import type { HalalVerdict } from '@/api/verdict'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { addColon } from '@/utils/text/words'

/** The translation key of the text for each verdict. */
export type VerdictTextKeys = Record<HalalVerdict, TextKey>

const defaultLabels: VerdictTextKeys = {
  halal: 'ingredientDetail.halalStatusText.halal',
  doubt: 'ingredientDetail.halalStatusText.doubt',
  haram: 'ingredientDetail.halalStatusText.haram',
  unknown: 'ingredientDetail.halalStatusText.unknown',
}
const WORST_FIRST: HalalVerdict[] = ['haram', 'doubt', 'unknown', 'halal']

/** Counts each verdict that occurs, worst first. */
export const countVerdicts = (verdicts: readonly HalalVerdict[]) =>
  WORST_FIRST.map(verdict => ({ verdict, count: verdicts.filter(other => other === verdict).length })).filter(
    ({ count }) => count,
  )

/** Formats the counts as text, such as "Haram: 1, Halal: 7". */
export const formatVerdictCounts = (verdicts: readonly HalalVerdict[], words = defaultLabels) =>
  countVerdicts(verdicts)
    .map(({ verdict, count }) => `${addColon(t(words[verdict]))} ${count}`)
    .join(t('symbol.listComma'))
