import { wait } from '@/utils/screen/wait'
import { SignInRequiredError, isAborted } from '@/utils/server/errors'

interface RetryOptions {
  /** Further tries after the first. */
  retries: number
  /** Milliseconds before the first of them, and before each later one. */
  delayMs: number
  /** Each pause is longer than the one before it, by the first. */
  linearBackoff?: boolean
  /** Hears of each before it is made. */
  onRetry?: (retry: number) => void
}

/** Asks a few times before it fails. A call that was given up, or that wants a sign-in, is not repeated. */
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
