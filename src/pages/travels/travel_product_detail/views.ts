import { action, type UserAction } from '@/api/user'
import { number, table, type Id } from '@/utils/server/read'
import { readRecord, writeRecord } from '@/utils/storage/cache'

const PAUSE = 600_000

/** Tells the server what the user looks at: once in ten minutes for each tour, whether that was the tour or its booking form. */
export function tellView(actionType: Extract<UserAction['actionType'], 'VIEW' | 'BOOKING'>, targetId: Id) {
  const told = readRecord('tour_view_cache', table(number)) ?? {}
  const now = Date.now()
  if (Math.abs(now - (told[targetId] ?? 0)) < PAUSE) return
  writeRecord('tour_view_cache', { ...told, [targetId]: now })
  action({ actionType, targetType: 'TRAVEL_PRODUCT', targetId }, { quiet: true }).catch(failure => console.warn('[Tour] Look not told:', failure))
}
