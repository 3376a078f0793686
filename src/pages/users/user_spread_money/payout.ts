import type { StateTone } from '@/components/StatePill.vue'
import type { TextKey } from '@/locale/english'

const STATES: Record<number, { text: TextKey; tone: StateTone }> = {
  [-1]: { text: 'usersSpreadMoney.statusNotPassed', tone: 'failed' },
  0: { text: 'usersSpreadMoney.statusUnderReview', tone: 'waiting' },
  1: { text: 'usersSpreadMoney.statusWithdrawn', tone: 'good' },
}

/** How a wish to be paid out stands; nothing for a state that nobody knows. */
export const stateOfPayout = (status?: number) => (status === undefined ? undefined : STATES[status])
