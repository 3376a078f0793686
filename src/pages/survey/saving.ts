import { savePartialAnswer, type PartialRecord } from '@/api/survey'
import { isRefusal, wantsSignIn } from '@/utils/server/failure'

/** Sends one answer after the other. What did not arrive goes out again before the next one; the newest of a step counts. */
export function useSaving() {
  const waiting = new Map<string, PartialRecord>()
  let running: Promise<unknown> = Promise.resolve()
  let isCutOff = false

  async function sendAll() {
    isCutOff = false
    for (const [key, answer] of waiting) {
      try {
        await savePartialAnswer(answer)
        if (waiting.get(key) === answer) waiting.delete(key)
      } catch (failure) {
        console.warn('[Survey] Not saved yet:', key)
        // the next would fare no better
        isCutOff = !isRefusal(failure) || wantsSignIn(failure)
        if (isCutOff) return
      }
    }
  }

  return {
    /** Answers are waiting that nobody has refused. */
    isCutOff: () => isCutOff,
    /** True when it has arrived, and with it nothing else of this step is waiting. */
    async save(answer: PartialRecord) {
      waiting.delete(answer.stepKey)
      waiting.set(answer.stepKey, answer)
      await (running = running.then(sendAll))
      return waiting.get(answer.stepKey) !== answer
    },
  }
}
