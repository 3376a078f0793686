import { shallowReactive, watch } from 'vue'
import type { Id } from '@/utils/server/read'
import { token } from '@/utils/server/session'

/**
 * Values that change on screen before the server confirms them, such as likes, by record id. Each record has one
 * request at a time; of the changes made meanwhile, only the last is sent. If that fails, the confirmed value is
 * restored. All values are cleared when the user changes.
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
      // the server may have applied a failed request, so a later value is always sent
      if (!isForgotten() && shown.get(key) !== wish) continue
      if (!refused) return
      if (!isForgotten()) shown.set(key, held)
      throw refused.failure
    }
  }

  return {
    /** The value set by the user, or else `fallback`. */
    get: (id: Id, fallback: V) => shown.get(String(id)) ?? fallback,
    /** Sets a value that the server already has, from another request. */
    setConfirmed: (id: Id, state: V) => void shown.set(String(id), state),
    /** Settles when the last value set has been saved or has failed. */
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
