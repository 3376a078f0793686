import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'

/** One thing that can be wrong with what was typed, and what is said about it. */
export type Check = readonly [wrong: boolean, text: TextKey]

export const firstFault = (checks: readonly Check[]) => checks.find(([wrong]) => wrong)?.[1]

/** Says what is wrong first; true when nothing is. */
export function passes(checks: readonly Check[]) {
  const fault = firstFault(checks)
  if (fault) showToast(t(fault))
  return !fault
}
