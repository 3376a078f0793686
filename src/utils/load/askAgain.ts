import { wait } from '@/utils/screen/wait'
import { SignInRequiredError, wasGivenUp } from '@/utils/server/failure'

interface Patience {
  /** Further tries after the first. */
  retries: number
  /** Milliseconds before the first of them, and before each later one. */
  pause: number
  /** Each pause is longer than the one before it, by the first. */
  growing?: boolean
  /** Hears of each before it is made. */
  announce?: (retry: number) => void
}

/** Asks a few times before it fails. A call that was given up, or that wants a sign-in, is not repeated. */
export async function askAgain<T>(ask: () => Promise<T>, { retries, pause, growing, announce }: Patience): Promise<T> {
  for (let retry = 1; ; retry++) {
    try {
      return await ask()
    } catch (failure) {
      if (retry > retries || wasGivenUp(failure) || failure instanceof SignInRequiredError) throw failure
      console.warn('[Load] Asked again after:', failure)
      announce?.(retry)
      await wait(growing ? pause * retry : pause)
    }
  }
}
