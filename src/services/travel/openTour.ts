import type { TravelProduct } from '@/api/travel'
import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'
import { openPage } from '@/utils/screen/pageStack'
import { clearOnUserChange } from '@/utils/storage/personal'

/** Returns the tour's id, which responses contain in one of two fields. */
export const getTourId = ({ id, productId }: Partial<TravelProduct>) => id ?? productId

let lastOpened: TravelProduct | undefined
clearOnUserChange(() => (lastOpened = undefined))

/** Returns what the list knows of the tour that was just opened. Its page shows this until it has loaded. */
export const getTourPreview = (id: string) =>
  lastOpened && String(getTourId(lastOpened)) === id ? lastOpened : undefined

export function openTour(tour: TravelProduct) {
  const id = getTourId(tour)
  if (id === undefined) return showToast(t('homeTripList.invalidId'))
  lastOpened = tour
  openPage('/pages/travels/travel_product_detail/index', { id })
}
