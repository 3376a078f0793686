import { ref } from 'vue'
import { showFailure } from '@/utils/screen/dialogs'
import { wasGivenUp } from '@/utils/server/failure'

/**
 * For every button that sends: once at a time, with a busy state, and a failure said in words.
 * What the user typed stays with the screen; after a failure the button is free again.
 */
export function useSubmit<A extends unknown[], R>(send: (...args: A) => Promise<R>) {
  const busy = ref(false)
  async function submit(...args: A): Promise<R | undefined> {
    if (busy.value) return undefined
    busy.value = true
    try {
      return await send(...args)
    } catch (failure) {
      if (!wasGivenUp(failure)) showFailure(failure)
      return undefined
    } finally {
      busy.value = false
    }
  }
  return { busy, submit }
}
