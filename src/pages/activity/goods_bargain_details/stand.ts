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

const NOTHING: Stand = { acts: [] }
const LIMIT: Stand = { news: 'goodsBargainDetails.limitReached', acts: [] }

/** By status: 1 not started, 3 in progress, 4 ready to order, 8 ordered, 9 paid. */
const OWNERS: Partial<Record<number, Stand>> = {
  1: { hasProgress: true, acts: ['start'] },
  2: LIMIT,
  3: { hasProgress: true, acts: [] },
  4: { news: 'goodsBargainDetails.succeeded', acts: ['list', 'pay'] },
  8: { news: 'goodsBargainDetails.succeeded', acts: ['list', 'records'] },
  9: { news: 'goodsBargainDetails.succeededBefore', acts: ['list'] },
}
/** By status: 5 can help, 6 has helped, 7 has helped another user with the same product. */
const VISITORS: Partial<Record<number, Stand>> = {
  2: LIMIT,
  4: { news: 'goodsBargainDetails.friendSucceeded', acts: ['join'] },
  5: { hasProgress: true, acts: ['help'] },
  6: { news: 'goodsBargainDetails.helped', acts: ['join'] },
  7: { news: 'goodsBargainDetails.helpedOther', acts: ['join'] },
}
const SUCCEEDED = [4, 8, 9]

export function standOf({ bargainStatus, surplusPrice }: Pick<UserBargain, 'bargainStatus' | 'surplusPrice'>, isOwner: boolean): Stand {
  const stand = (isOwner ? OWNERS : VISITORS)[bargainStatus] ?? NOTHING
  const isLeft = surplusPrice > 0
  if (isLeft && SUCCEEDED.includes(bargainStatus)) return NOTHING
  return stand.hasProgress && !isLeft ? { ...stand, acts: [] } : stand
}
