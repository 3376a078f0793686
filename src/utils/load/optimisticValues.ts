import { shallowReactive, watch } from 'vue'
import type { Id } from '@/utils/server/read'
import { token } from '@/utils/server/session'

/**
 * What a tap turns on and off, by record: a heart, a like, a favourite. It shows at once. The server hears one call at a
 * time for each record, and of what was wished meanwhile only the last; when it refuses that, its own state is back.
 * Another user starts with nothing.
 */
export function useOptimisticValues<V>(send: (id: Id, value: V) => Promise<unknown>) {
  const shown = shallowReactive(new Map<string, V>())
  const roads = new Map<string, Promise<void>>()
  watch(
    token,
    () => {
      shown.clear()
      roads.clear()
    },
    { flush: 'sync' },
  )

  async function carry(id: Id, held: V, isForgotten: () => boolean) {
    const key = String(id)
    for (;;) {
      const wish = shown.get(key)!
      const refused = await send(id, wish).then(
        () => void (held = wish),
        (failure: unknown) => ({ failure }),
      )
      // after a failure nobody knows what the server heard: a later wish goes out in any case
      if (!isForgotten() && shown.get(key) !== wish) continue
      if (!refused) return
      if (!isForgotten()) shown.set(key, held)
      throw refused.failure
    }
  }

  return {
    /** What the user wished, else what the record says. */
    get: (id: Id, fallback: V) => shown.get(String(id)) ?? fallback,
    /** The server has it already, by another call. */
    setConfirmed: (id: Id, state: V) => void shown.set(String(id), state),
    /** Settles when the server has, or refuses, what was wished last. */
    set(id: Id, value: V, confirmed: V): Promise<void> {
      const key = String(id)
      shown.set(key, value)
      const running = roads.get(key)
      if (running) return running
      const road: Promise<void> = carry(id, confirmed, () => roads.get(key) !== road).finally(() => roads.get(key) === road && roads.delete(key))
      roads.set(key, road)
      return road
    },
  }
}
