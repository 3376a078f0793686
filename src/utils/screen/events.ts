import { onScopeDispose } from 'vue'
import type { AppEvents } from '@/config/events'

type EventName = keyof AppEvents
type Payload<E extends EventName> = undefined extends AppEvents[E] ? [data?: AppEvents[E]] : [data: AppEvents[E]]

const listeners = new Map<EventName, Set<(data: never) => void>>()

/** Calls all listeners of an event; see `useEvent`. */
export function emitEvent<E extends EventName>(name: E, ...[data]: Payload<E>) {
  for (const listener of [...(listeners.get(name) ?? [])]) {
    try {
      listener(data as never)
    } catch (error) {
      // an error in one listener must not stop the others or the caller
      console.error(`[Events] ${name}:`, error)
    }
  }
}

/** Listens to an event until the calling component is unmounted, even while its page is covered by others. */
export function useEvent<E extends EventName>(name: E, listener: (data: AppEvents[E]) => void) {
  const eventListeners = listeners.get(name) ?? new Set()
  listeners.set(name, eventListeners.add(listener))
  onScopeDispose(() => eventListeners.delete(listener))
}
