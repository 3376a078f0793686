import type { UserBargain } from '@/api/bargain'
import type { TextKey } from '@/locale/english'

/**
 * The buttons of the page. "pay" orders the product at the reduced price, "join" opens the signed-in user's own bargain
 * for the same product, "records" all their bargains, "list" all offers.
 */
export type BargainAction = 'start' | 'help' | 'pay' | 'records' | 'join' | 'list'

/** What the page shows for a status code of the server. */
export interface BargainStatus {
  /** Whether to show by how much the price has been reduced. */
  hasProgress?: true
  /** The message shown instead of the progress. */
  message?: TextKey
  /** The buttons in display order; the last one is the primary button. */
  actions: readonly BargainAction[]
}

const NO_ACTIONS: BargainStatus = { actions: [] }
const LIMIT_REACHED: BargainStatus = { message: 'goodsBargainDetails.limitReached', actions: [] }

/** By status code: 1 not started, 2 bought as often as allowed, 3 in progress, 4 ready to order, 8 ordered, 9 paid. */
const OWNER_STATUSES: Partial<Record<number, BargainStatus>> = {
  1: { hasProgress: true, actions: ['start'] },
  2: LIMIT_REACHED,
  3: { hasProgress: true, actions: [] },
  4: { message: 'goodsBargainDetails.succeeded', actions: ['list', 'pay'] },
  8: { message: 'goodsBargainDetails.succeeded', actions: ['list', 'records'] },
  9: { message: 'goodsBargainDetails.succeededBefore', actions: ['list'] },
}
/**
 * By status code: 2 bought as often as allowed, 4 price already at its lowest, 5 can help, 6 has helped, 7 has helped
 * another user with the same product.
 */
const VISITOR_STATUSES: Partial<Record<number, BargainStatus>> = {
  2: LIMIT_REACHED,
  4: { message: 'goodsBargainDetails.friendSucceeded', actions: ['join'] },
  5: { hasProgress: true, actions: ['help'] },
  6: { message: 'goodsBargainDetails.helped', actions: ['join'] },
  7: { message: 'goodsBargainDetails.helpedOther', actions: ['join'] },
}
const SUCCEEDED_STATUSES = [4, 8, 9]

/** Returns what to show to the owner of a bargain, or to a visitor, who can help to reduce its price. */
export function getBargainStatus(
  { bargainStatus, surplusPrice }: Pick<UserBargain, 'bargainStatus' | 'surplusPrice'>,
  isOwner: boolean,
): BargainStatus {
  const status = (isOwner ? OWNER_STATUSES : VISITOR_STATUSES)[bargainStatus] ?? NO_ACTIONS
  const hasRemainingAmount = surplusPrice > 0
  // contradictory data: the price of a successful bargain cannot be cut any further
  if (hasRemainingAmount && SUCCEEDED_STATUSES.includes(bargainStatus)) return NO_ACTIONS
  return status.hasProgress && !hasRemainingAmount ? { ...status, actions: [] } : status
}
