import { savePartialAnswer, type PartialAnswer } from '@/api/survey'
import { RefusedError } from '@/utils/server/errors'

/** Sends answers one at a time. Unsent answers are sent again before the next one; only the latest of each step is kept. */
export function useSaving() {
  const waiting = new Map<string, PartialAnswer>()
  let running: Promise<boolean> | undefined
  let isCutOff = false

  /** Returns whether it stopped early because the server could not be reached. */
  async function sendAll() {
    isCutOff = false
    // includes answers that are added while the loop runs
    for (const [key, answer] of waiting) {
      try {
        await savePartialAnswer(answer)
        if (waiting.get(key) === answer) waiting.delete(key)
      } catch (error) {
        console.warn('[Survey] Not saved yet:', key)
        // without a connection, the next request would fail too
        isCutOff = !(error instanceof RefusedError)
        if (isCutOff) return true
      }
    }
    return false
  }
  /** Joins the current run, if there is one. */
  const run = () => (running ??= sendAll().finally(() => (running = undefined)))

  return {
    /** Whether answers are unsent because the server could not be reached. */
    isCutOff: () => isCutOff,
    /** Returns false if the answer is still unsent. */
    async save(answer: PartialAnswer) {
      const isLate = running !== undefined
      waiting.delete(answer.stepKey)
      waiting.set(answer.stepKey, answer)
      // the run in progress may have stopped at an earlier answer
      if ((await run()) && isLate) await run()
      return waiting.get(answer.stepKey) !== answer
    },
  }
}
