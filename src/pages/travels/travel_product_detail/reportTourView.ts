import { action, type UserItemAction } from '@/api/user'
import { number, dictionary, type Id } from '@/utils/server/read'
import { readRecord, writeRecord } from '@/utils/storage/cache'

const MIN_REPORT_INTERVAL_MS = 600_000

/**
 * Tells the server that the user has viewed a tour or its booking form. For each tour, at most one of the two is
 * reported in ten minutes.
 */
export function reportTourView(actionType: Extract<UserItemAction['actionType'], 'VIEW' | 'BOOKING'>, tourId: Id) {
  // times of the last reports, by tour
  const reportTimes = readRecord('tour_view_cache', dictionary(number)) ?? {}
  const now = Date.now()
  if (Math.abs(now - (reportTimes[tourId] ?? 0)) < MIN_REPORT_INTERVAL_MS) return
  writeRecord('tour_view_cache', { ...reportTimes, [tourId]: now })
  action({ actionType, targetType: 'TRAVEL_PRODUCT', targetId: tourId }, { isBackground: true }).catch(error =>
    console.warn('[Tour] View not reported:', error),
  )
}
