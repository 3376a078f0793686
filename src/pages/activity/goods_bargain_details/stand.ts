import type { UserBargain } from '@/api/bargain'
import type { TextKey } from '@/locale/english'

/** What a button does. "join" opens the viewer's own bargain of the same product. */
export type Act = 'start' | 'help' | 'pay' | 'records' | 'join' | 'list'

/** What somebody finds in a bargain. */
export interface Stand {
  /** How far the price is cut. */
  hasProgress?: true
  /** Told as good news where nothing is left to cut. */
  news?: TextKey
  /** The last one is the main one. */
  acts: readonly Act[]
}

const NOTHING: Stand = { acts: [] }
const LIMIT: Stand = { news: 'goodsBargainDetails.limitReached', acts: [] }

/** By the status: 1 not begun, 3 running, 4 to be ordered, 8 ordered, 9 paid. */
const OWNERS: Partial<Record<number, Stand>> = {
  1: { hasProgress: true, acts: ['start'] },
  2: LIMIT,
  3: { hasProgress: true, acts: [] },
  4: { news: 'goodsBargainDetails.succeeded', acts: ['list', 'pay'] },
  8: { news: 'goodsBargainDetails.succeeded', acts: ['list', 'records'] },
  9: { news: 'goodsBargainDetails.succeededBefore', acts: ['list'] },
}
/** 5 can help, 6 has helped, 7 has helped somebody else with the same product. */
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
