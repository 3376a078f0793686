import { inject, ref } from 'vue'
import { showError } from '@/utils/screen/dialogs'
import { PAGE_KEY } from '@/utils/screen/page'
import { isAborted } from '@/utils/server/errors'

/**
 * Wraps a request started by a button: prevents parallel calls, provides a busy state and shows errors. Once the page
 * is closing (see `useDelayedGoBack`), nothing more is sent. `submit` resolves to undefined after an error or if
 * nothing was sent.
 */
export function useSubmit<A extends unknown[], R>(send: (...args: A) => Promise<R>) {
  const page = inject(PAGE_KEY, undefined)
  const busy = ref(false)

  async function sendAndShowError(args: A) {
    try {
      return await send(...args)
    } catch (error) {
      if (!isAborted(error)) showError(error)
      return undefined
    } finally {
      busy.value = false
    }
  }

  async function submit(...args: A): Promise<R | undefined> {
    if (busy.value || page?.isClosing) return undefined
    busy.value = true
    const request = sendAndShowError(args)
    page?.runningRequests.add(request)
    return request.finally(() => page?.runningRequests.delete(request))
  }
  return { busy, submit }
}
