import { action, type UserAction } from '@/api/user'
import { number, table, type Id } from '@/utils/server/read'
import { readRecord, writeRecord } from '@/utils/storage/cache'

const REPORT_INTERVAL_MS = 600_000

/** Reports a viewed tour or booking form to the server, at most once in ten minutes per tour. */
export function tellView(actionType: Extract<UserAction['actionType'], 'VIEW' | 'BOOKING'>, targetId: Id) {
  const reportTimes = readRecord('tour_view_cache', table(number)) ?? {}
  const now = Date.now()
  if (Math.abs(now - (reportTimes[targetId] ?? 0)) < REPORT_INTERVAL_MS) return
  writeRecord('tour_view_cache', { ...reportTimes, [targetId]: now })
  action({ actionType, targetType: 'TRAVEL_PRODUCT', targetId }, { quiet: true }).catch(error => console.warn('[Tour] Look not told:', error))
}
