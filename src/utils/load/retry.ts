import { wait } from '@/utils/screen/wait'
import { SignInRequiredError, isAborted } from '@/utils/server/errors'

interface RetryOptions {
  /** Number of retries after the first attempt. */
  retries: number
  /** Delay before each retry. */
  delayMs: number
  /** Multiplies the delay by the number of the retry. */
  linearBackoff?: boolean
  /** Called before the delay of each retry. */
  onRetry?: (retry: number) => void
}

/** Retries a failed request, unless it was aborted or requires a sign-in. */
export async function retry<T>(ask: () => Promise<T>, { retries, delayMs: delayMs, linearBackoff: growing, onRetry: announce }: RetryOptions): Promise<T> {
  for (let retry = 1; ; retry++) {
    try {
      return await ask()
    } catch (failure) {
      if (retry > retries || isAborted(failure) || failure instanceof SignInRequiredError) throw failure
      console.warn('[Load] Asked again after:', failure)
      announce?.(retry)
      await wait(growing ? delayMs * retry : delayMs)
    }
  }
}
