import { action, type UserAction } from '@/api/user'
import { number, table, type Id } from '@/utils/server/read'
import { readRecord, writeRecord } from '@/utils/storage/cache'

const PAUSE = 600_000

/** Reports a viewed tour or booking form to the server, at most once in ten minutes per tour. */
export function tellView(actionType: Extract<UserAction['actionType'], 'VIEW' | 'BOOKING'>, targetId: Id) {
  const told = readRecord('tour_view_cache', table(number)) ?? {}
  const now = Date.now()
  if (Math.abs(now - (told[targetId] ?? 0)) < PAUSE) return
  writeRecord('tour_view_cache', { ...told, [targetId]: now })
  action({ actionType, targetType: 'TRAVEL_PRODUCT', targetId }, { quiet: true }).catch(failure => console.warn('[Tour] Look not told:', failure))
}
