import { action, actionCancel, type UserItemAction } from '@/api/user'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { waitForSignIn } from '@/utils/load/afterSignIn'
import { showError, showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'

const pendingRequests = new Set<string>()

/**
 * Marks or follows something, or stops doing so, and returns the new state. Screens must show the change only
 * afterwards. Ignores further taps until the server has responded.
 */
async function toggleMark(
  userAction: UserItemAction,
  isMarked = false,
  [added, removed]: [TextKey, TextKey],
  send = isMarked ? actionCancel : action,
) {
  const key = Object.values(userAction).join()
  if (pendingRequests.has(key)) return isMarked
  pendingRequests.add(key)
  try {
    const { code, message } = await send(userAction)
    if (Number(code) !== 200) throw new RefusedError(message || t('buyerList.actionFailed'))
    showToast({ text: t(isMarked ? removed : added), icon: 'success' })
    return !isMarked
  } catch (error) {
    showError(error)
    return isMarked
  } finally {
    pendingRequests.delete(key)
  }
}

/** Sends the request. If nobody is signed in, waits until the user has signed in, then sends it again. */
const retryAfterSignIn = (userAction: UserItemAction) =>
  action(userAction).catch(async error => {
    if (error instanceof SignInRequiredError && (await waitForSignIn())) return action(userAction)
    throw error
  })

/** Adds a purchase request to the user's favourites or removes it, and emits `leadKept`. */
export async function toggleLeadFavorite({
  id,
  favorite = false,
}: {
  id: UserItemAction['targetId']
  favorite?: boolean
}) {
  const userAction = { actionType: 'FAVORITE', targetType: 'PURCHASE_ORDER', targetId: id } as const
  const isNowFavorite = await toggleMark(
    userAction,
    favorite,
    ['buyerList.favoriteSuccess', 'buyerList.unfavoriteSuccess'],
    favorite ? undefined : retryAfterSignIn,
  )
  if (isNowFavorite !== favorite) emitEvent('leadKept', { id, favorite: isNowFavorite })
}

/** Adds a supplier's product to the user's favourites, or removes it. */
export const toggleProductFavorite = ({ id, favorite }: { id: UserItemAction['targetId']; favorite?: boolean }) =>
  toggleMark({ actionType: 'FAVORITE', targetType: 'PRODUCT', targetId: id }, favorite, [
    'commons.collectionSuccess',
    'commons.unfavoriteSuccess',
  ])

/** Follows or unfollows a company. A company can be followed as buyer and as supplier separately. */
export const toggleFollow = (
  targetType: 'BUYER' | 'SUPPLIER',
  companyId: UserItemAction['targetId'],
  isFollowed?: boolean,
) =>
  toggleMark({ actionType: 'FOLLOW', targetType, targetId: companyId }, isFollowed, [
    'buyerList.followSuccess',
    'buyerList.unfollowSuccess',
  ])
