import { inject, ref } from 'vue'
import { showError } from '@/utils/screen/dialogs'
import { PAGE } from '@/utils/screen/page'
import { isAborted } from '@/utils/server/errors'

/**
 * Wraps a request started by a button: prevents parallel calls, provides a busy state and shows errors. After an error
 * it can be called again; once the page is closing (see `useDelayedGoBack`), nothing more is sent.
 */
export function useSubmit<A extends unknown[], R>(send: (...args: A) => Promise<R>) {
  const page = inject(PAGE, undefined)
  const busy = ref(false)

  async function attempt(args: A) {
    try {
      return await send(...args)
    } catch (failure) {
      if (!isAborted(failure)) showError(failure)
      return undefined
    } finally {
      busy.value = false
    }
  }

  async function submit(...args: A): Promise<R | undefined> {
    if (busy.value || page?.isClosing) return undefined
    busy.value = true
    const sending = attempt(args)
    page?.sending.add(sending)
    return sending.finally(() => page?.sending.delete(sending))
  }
  return { busy, submit }
}
