import { wait } from '@/utils/screen/wait'
import { SignInRequiredError, isAborted } from '@/utils/server/errors'

interface RetryOptions {
  /** Number of retries after the first attempt. */
  retries: number
  /** Delay before each retry. */
  delayMs: number
  /** Waits longer before each further retry: `delayMs` times the number of the retry. */
  linearBackoff?: boolean
  /** Whether to retry after this error; by default always. */
  canRetry?: (error: unknown) => boolean
  /** Called before the delay of each retry, with its number: 1 for the first. */
  onRetry?: (retry: number) => void
}

/** Retries a failed request, unless it was aborted or requires a sign-in. */
export async function retry<T>(
  sendRequest: () => Promise<T>,
  { retries, delayMs, linearBackoff, canRetry = () => true, onRetry }: RetryOptions,
): Promise<T> {
  for (let retry = 1; ; retry++) {
    try {
      return await sendRequest()
    } catch (error) {
      if (retry > retries || isAborted(error) || error instanceof SignInRequiredError || !canRetry(error)) throw error
      console.warn('[Load] Asked again after:', error)
      onRetry?.(retry)
      await wait(linearBackoff ? delayMs * retry : delayMs)
    }
  }
}
