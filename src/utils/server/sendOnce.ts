import { wait } from '@/utils/screen/wait'
import { isUnanswered, wantsSignIn } from './failure'
import { byOneUser } from './session'

/** A gateway gives up before the server does, and a train leaves its tunnel. */
const PATIENCE = 10_000
const PAUSE = 1500

/**
 * Sends what must happen once. Without an answer the server is asked for a while whether it has heard: `heard` gives
 * what came of it, or nothing for as long as nothing has. What was heard is a success; else the failure stands.
 */
export async function sendOnce<R, H>(send: () => Promise<R>, heard: () => Promise<H | undefined | false>): Promise<R | H> {
  const checkUser = byOneUser()
  try {
    return await send()
  } catch (failure) {
    if (!isUnanswered(failure)) throw failure
    for (const until = performance.now() + PATIENCE; ; await wait(PAUSE)) {
      checkUser()
      const outcome = await heard().catch(reason => {
        // each further question would lead back to the sign-in screen, whatever the user has opened from there
        if (wantsSignIn(reason)) throw failure
      })
      if (outcome) return outcome
      if (performance.now() >= until) throw failure
    }
  }
}

/** Not by the phone's clock, which may be set right meanwhile. */
const begun = performance.now()

/**
 * Asks about what went out earlier. The app may have been closed while the server was still at work on it: for a while
 * from its start on, "nothing" is not the last word.
 */
export async function hearOfEarlier<H>(heard: () => Promise<H | undefined>): Promise<H | undefined> {
  const outcome = await heard()
  if (outcome || performance.now() >= begun + PATIENCE) return outcome
  await wait(PAUSE)
  return hearOfEarlier(heard)
}
