import { action, actionCancel, type UserAction } from '@/api/user'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { waitForSignIn } from '@/utils/load/afterSignIn'
import { showError, showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'

const pendingRequests = new Set<string>()

/**
 * Adds or removes a favorite or a follow and returns the new state. The update is not optimistic: the caller changes the
 * display afterwards. Further taps are ignored until the server has responded.
 */
async function toggleMark(mark: UserAction, isMarked = false, [added, removed]: [TextKey, TextKey], send = isMarked ? actionCancel : action) {
  const key = Object.values(mark).join()
  if (pendingRequests.has(key)) return isMarked
  pendingRequests.add(key)
  try {
    const { code, message } = await send(mark)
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

/** Lets guests sign in, then repeats the request. */
const retryAfterSignIn = (mark: UserAction) =>
  action(mark).catch(async error => {
    if (error instanceof SignInRequiredError && (await waitForSignIn())) return action(mark)
    throw error
  })

/** Toggles a purchase request as favorite and emits `leadKept`. */
export async function toggleLeadFavorite({ id, favorite = false }: { id: UserAction['targetId']; favorite?: boolean }) {
  const mark = { actionType: 'FAVORITE', targetType: 'PURCHASE_ORDER', targetId: id } as const
  const now = await toggleMark(mark, favorite, ['buyerList.favoriteSuccess', 'buyerList.unfavoriteSuccess'], favorite ? undefined : retryAfterSignIn)
  if (now !== favorite) emitEvent('leadKept', { id, favorite: now })
}

export const toggleProductFavorite = ({ id, favorite }: { id: UserAction['targetId']; favorite?: boolean }) =>
  toggleMark({ actionType: 'FAVORITE', targetType: 'PRODUCT', targetId: id }, favorite, ['commons.collectionSuccess', 'commons.unfavoriteSuccess'])

/** Follows or unfollows a company, separately as buyer and as supplier. */
export const toggleFollow = (targetType: 'BUYER' | 'SUPPLIER', companyId: UserAction['targetId'], follow?: boolean) =>
  toggleMark({ actionType: 'FOLLOW', targetType, targetId: companyId }, follow, ['buyerList.followSuccess', 'buyerList.unfollowSuccess'])
