import { getTravelProductDetail, type TravelProduct, type TravelProductDetail } from '@/api/travel'
import { getTourTitle } from '@/components/travel/tour'
import { t } from '@/locale/translator'
import { clearExpiredAlbum } from '@/services/travel/album'
import { getTourPreview, getTourId } from '@/services/travel/openTour'
import { useLoad } from '@/utils/load/load'
import { reportTourView } from './reportTourView'
import { RefusedError } from '@/utils/server/errors'

/** Converts a tour from a list, so that it can be shown while its details are loading. */
const toTourDetail = (tour: TravelProduct): TravelProductDetail => ({
  ...tour,
  title: getTourTitle(tour),
  highlights: [],
  itinerary: [],
  cost: { include: [], exclude: [] },
  notices: [],
})

/** Returns the code that identifies the tour in stored albums and share links. */
export const getTourCode = (tour: TravelProduct) => tour.productCode || String(getTourId(tour))

/**
 * Loads a tour with its details. Until then, `data` contains what is known from the list where the user tapped the
 * tour.
 */
export function useTour(id = '1') {
  const preview = getTourPreview(id)
  let isViewReported = false
  return useLoad(
    async signal => {
      const { status, data } = await getTravelProductDetail(id, signal)
      if (status !== 'OK' || !data) throw new RefusedError(t('travelProductDetail.loadFailToast'))
      const tour = { ...data, id: getTourId(data) ?? id, title: getTourTitle(data) }
      if (!isViewReported) {
        isViewReported = true
        reportTourView('VIEW', tour.id)
        clearExpiredAlbum(getTourCode(tour))
      }
      return { data: tour }
    },
    { initialData: preview && toTourDetail(preview), refetchWhenStale: true },
  )
}
