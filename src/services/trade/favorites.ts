import { action, actionCancel, type UserItemAction } from '@/api/user'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { waitForSignIn } from '@/utils/load/afterSignIn'
import type { Loaded } from '@/utils/load/load'
import { showError, showToast } from '@/utils/screen/dialogs'
import { emitEvent, useEvent } from '@/utils/screen/events'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { sendUnchecked } from '@/utils/server/sendOnce'

const pendingRequests = new Set<string>()

/** Sends the request. If nobody is signed in, waits until the user has signed in, then sends it again. */
const retryAfterSignIn = (userAction: UserItemAction) =>
  action(userAction).catch(async error => {
    if (error instanceof SignInRequiredError && (await waitForSignIn())) return action(userAction)
    throw error
  })

/**
 * Marks or follows something, or stops doing so. Screens must show the change only after the event `itemMarked`.
 * Ignores further taps until the server has responded.
 */
async function toggleMark(userAction: UserItemAction, isMarked = false, [added, removed]: [TextKey, TextKey]) {
  const key = Object.values(userAction).join()
  if (pendingRequests.has(key)) return
  pendingRequests.add(key)
  try {
    const { code, message } = await sendUnchecked(() => (isMarked ? actionCancel : retryAfterSignIn)(userAction))
    if (Number(code) !== 200) throw new RefusedError(message || t('buyerList.actionFailed'))
    showToast({ text: t(isMarked ? removed : added), icon: 'success' })
    emitEvent('itemMarked', { ...userAction, isMarked: !isMarked })
  } catch (error) {
    showError(error)
  } finally {
    pendingRequests.delete(key)
  }
}

/** Updates the purchase request or product that a page shows when the user marks it, or follows its company. */
export const useMarkUpdates = (
  item: Loaded<{ companyId?: Id; favorite?: boolean; follow?: boolean }>,
  id: string | undefined,
  [itemType, companyType]: ['PURCHASE_ORDER', 'BUYER'] | ['PRODUCT', 'SUPPLIER'],
) =>
  useEvent('itemMarked', ({ targetType, targetId, isMarked }) => {
    if (targetType === itemType && String(targetId) === id) item.change({ favorite: isMarked })
    // there is no `data` while the page is loaded again after the sign-in of a guest
    if (targetType === companyType && (item.data?.companyId ?? targetId) === targetId) item.change({ follow: isMarked })
  })

interface Markable {
  id: Id
  favorite?: boolean
}

/** Adds a purchase request to the user's favourites, or removes it. */
export const toggleLeadFavorite = ({ id, favorite }: Markable) =>
  toggleMark({ actionType: 'FAVORITE', targetType: 'PURCHASE_ORDER', targetId: id }, favorite, [
    'buyerList.favoriteSuccess',
    'buyerList.unfavoriteSuccess',
  ])

/** Adds a supplier's product to the user's favourites, or removes it. */
export const toggleProductFavorite = ({ id, favorite }: Markable) =>
  toggleMark({ actionType: 'FAVORITE', targetType: 'PRODUCT', targetId: id }, favorite, [
    'commons.collectionSuccess',
    'commons.unfavoriteSuccess',
  ])

/** Follows or unfollows a company. A company can be followed as buyer and as supplier separately. */
export const toggleFollow = (targetType: 'BUYER' | 'SUPPLIER', companyId: Id, isFollowed?: boolean) =>
  toggleMark({ actionType: 'FOLLOW', targetType, targetId: companyId }, isFollowed, [
    'buyerList.followSuccess',
    'buyerList.unfollowSuccess',
  ])
