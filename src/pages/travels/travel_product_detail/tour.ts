import { getTravelProductDetail, type TravelProduct, type TravelProductDetail } from '@/api/travel'
import { getTourTitle } from '@/components/travel/tour'
import { t } from '@/locale/translator'
import { clearStaleAlbum } from '@/services/travel/album'
import { getTourPreview, getTourId } from '@/services/travel/openTour'
import { useLoad } from '@/utils/load/load'
import { tellView } from './views'
import { RefusedError } from '@/utils/server/errors'

/** Converts a tour from a list, to be shown until its details are loaded. */
const toTourDetail = (tour: TravelProduct): TravelProductDetail => ({
  ...tour,
  title: getTourTitle(tour),
  highlights: [],
  itinerary: [],
  cost: { include: [], exclude: [] },
  notices: [],
})

/** Returns the code that identifies the tour in stored albums and share links. */
export const codeOf = (tour: TravelProduct) => tour.productCode || String(getTourId(tour))

export function useTour(id = '1') {
  const preview = getTourPreview(id)
  let isSeen = false
  return useLoad(
    async signal => {
      const { status, data } = await getTravelProductDetail(id, signal)
      if (status !== 'OK' || !data) throw new RefusedError(t('travelProductDetail.loadFailToast'))
      const tour = { ...data, id: getTourId(data) ?? id, title: getTourTitle(data) }
      if (!isSeen) {
        isSeen = true
        tellView('VIEW', tour.id)
        clearStaleAlbum(codeOf(tour))
      }
      return { data: tour }
    },
    { first: preview && toTourDetail(preview) },
  )
}
