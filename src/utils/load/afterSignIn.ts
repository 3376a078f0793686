import { watch } from 'vue'
import { wantsSignIn } from '@/utils/server/failure'
import { token } from '@/utils/server/session'

/** What was refused for want of a sign-in is asked again once somebody has signed in. Told of the failure; of none, it forgets the last. */
export function useAgainAfterSignIn() {
  let next: (() => unknown) | undefined
  watch(token, now => now && next?.())
  return (failure?: unknown, again?: () => unknown) => void (next = failure !== undefined && wantsSignIn(failure) ? again : undefined)
}
