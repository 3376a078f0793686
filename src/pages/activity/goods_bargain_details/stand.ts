import type { UserBargain } from '@/api/bargain'
import type { TextKey } from '@/locale/english'

/** The actions of the buttons. "join" opens the viewer's own bargain for the same product. */
export type Act = 'start' | 'help' | 'pay' | 'records' | 'join' | 'list'

/** What the page shows for a status. */
export interface Stand {
  /** Whether to show the progress of the price. */
  hasProgress?: true
  /** The message shown instead of the progress. */
  news?: TextKey
  /** The last one is the primary button. */
  acts: readonly Act[]
}

const NO_ACTIONS: Stand = { acts: [] }
const LIMIT_REACHED: Stand = { news: 'goodsBargainDetails.limitReached', acts: [] }

/** By status: 1 not started, 3 in progress, 4 ready to order, 8 ordered, 9 paid. */
const OWNER_STATES: Partial<Record<number, Stand>> = {
  1: { hasProgress: true, acts: ['start'] },
  2: LIMIT_REACHED,
  3: { hasProgress: true, acts: [] },
  4: { news: 'goodsBargainDetails.succeeded', acts: ['list', 'pay'] },
  8: { news: 'goodsBargainDetails.succeeded', acts: ['list', 'records'] },
  9: { news: 'goodsBargainDetails.succeededBefore', acts: ['list'] },
}
/** By status: 5 can help, 6 has helped, 7 has helped another user with the same product. */
const VISITOR_STATES: Partial<Record<number, Stand>> = {
  2: LIMIT_REACHED,
  4: { news: 'goodsBargainDetails.friendSucceeded', acts: ['join'] },
  5: { hasProgress: true, acts: ['help'] },
  6: { news: 'goodsBargainDetails.helped', acts: ['join'] },
  7: { news: 'goodsBargainDetails.helpedOther', acts: ['join'] },
}
const SUCCEEDED_STATUSES = [4, 8, 9]

export function standOf({ bargainStatus, surplusPrice }: Pick<UserBargain, 'bargainStatus' | 'surplusPrice'>, isOwner: boolean): Stand {
  const stand = (isOwner ? OWNER_STATES : VISITOR_STATES)[bargainStatus] ?? NO_ACTIONS
  const hasRemainingPrice = surplusPrice > 0
  if (hasRemainingPrice && SUCCEEDED_STATUSES.includes(bargainStatus)) return NO_ACTIONS
  return stand.hasProgress && !hasRemainingPrice ? { ...stand, acts: [] } : stand
}
