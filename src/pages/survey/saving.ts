import { savePartialAnswer, type PartialAnswer } from '@/api/survey'
import { RefusedError } from '@/utils/server/errors'

/** Sends one answer after the other. What did not arrive goes out again before the next one; the newest of a step counts. */
export function useSaving() {
  const waiting = new Map<string, PartialAnswer>()
  let running: Promise<boolean> | undefined
  let isCutOff = false

  /** Tells whether it gave up before the last of them. */
  async function sendAll() {
    isCutOff = false
    // also those that are added meanwhile
    for (const [key, answer] of waiting) {
      try {
        await savePartialAnswer(answer)
        if (waiting.get(key) === answer) waiting.delete(key)
      } catch (failure) {
        console.warn('[Survey] Not saved yet:', key)
        // the next would fare no better
        isCutOff = !(failure instanceof RefusedError)
        if (isCutOff) return true
      }
    }
    return false
  }
  /** One run for all that waits. */
  const run = () => (running ??= sendAll().finally(() => (running = undefined)))

  return {
    /** Answers are waiting that nobody has refused. */
    isCutOff: () => isCutOff,
    /** True when it has arrived, and with it nothing else of this step is waiting. */
    async save(answer: PartialAnswer) {
      const isLate = running !== undefined
      waiting.delete(answer.stepKey)
      waiting.set(answer.stepKey, answer)
      // a run that gave up over an earlier answer has not tried this one
      if ((await run()) && isLate) await run()
      return waiting.get(answer.stepKey) !== answer
    },
  }
}
