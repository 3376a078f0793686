import { shallowReactive, watch } from 'vue'
import { mayHaveArrived } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { sendUnchecked } from '@/utils/server/sendOnce'
import { token } from '@/utils/server/session'

/**
 * Values that change on screen before the server confirms them, such as likes, by record id. Each record has one
 * request at a time; of the changes made meanwhile, only the last is sent. If that is refused, the confirmed value is
 * restored; if its response is lost, the one that the server returns with the record counts again, and the error says
 * that the change may have arrived: another tap could undo it. All values are cleared when the user signs in or out.
 */
export function useOptimisticValues<V>(send: (id: Id, value: V) => Promise<unknown>) {
  const shown = shallowReactive(new Map<string, V>())
  const runningRequests = new Map<string, Promise<void>>()
  watch(
    token,
    () => {
      shown.clear()
      runningRequests.clear()
    },
    { flush: 'sync' },
  )

  async function sendLatest(id: Id, confirmed: V, isCleared: () => boolean) {
    const key = String(id)
    for (;;) {
      const value = shown.get(key)!
      const failed = await sendUnchecked(() => send(id, value)).then(
        () => void (confirmed = value),
        (error: unknown) => ({ error }),
      )
      // the server may have applied a failed request, so a later value is always sent
      if (!isCleared() && shown.get(key) !== value) continue
      if (!failed) return
      if (!isCleared()) {
        // only the server knows whether a request without a response has arrived
        if (mayHaveArrived(failed.error)) shown.delete(key)
        else shown.set(key, confirmed)
      }
      throw failed.error
    }
  }

  return {
    /**
     * Returns the value to show. `fallback` is the value that the server returned with the record: it is shown unless
     * it was changed here.
     */
    get: (id: Id, fallback: V) => shown.get(String(id)) ?? fallback,
    /** Sets a value that the server already has, from another request. */
    setConfirmed: (id: Id, value: V) => void shown.set(String(id), value),
    /**
     * Shows a value and sends it. `confirmed` is the one that the server has. Settles when the last value set has been
     * saved or has failed.
     */
    set(id: Id, value: V, confirmed: V): Promise<void> {
      const key = String(id)
      shown.set(key, value)
      const running = runningRequests.get(key)
      if (running) return running
      const request: Promise<void> = sendLatest(id, confirmed, () => runningRequests.get(key) !== request).finally(
        () => runningRequests.get(key) === request && runningRequests.delete(key),
      )
      runningRequests.set(key, request)
      return request
    },
  }
}
