import { savePartialAnswer, type SurveyStepAnswer } from '@/api/survey'
import { RefusedError } from '@/utils/server/errors'

/**
 * Sends answers one after another. An answer that could not be sent is sent again before the next one, unless a newer
 * answer to the same step has replaced it.
 */
export function useAnswerQueue() {
  const unsentAnswers = new Map<string, SurveyStepAnswer>()
  let currentRun: Promise<boolean> | undefined
  let hasConnectionError = false

  /** Returns true if it stopped early because the server could not be reached. */
  async function sendAll() {
    hasConnectionError = false
    // a `Map` also iterates over answers that are added during the loop
    for (const [key, answer] of unsentAnswers) {
      try {
        await savePartialAnswer(answer)
        if (unsentAnswers.get(key) === answer) unsentAnswers.delete(key)
      } catch (error) {
        console.warn('[Survey] Not saved yet:', key)
        // without a connection, the next request would fail too
        hasConnectionError = !(error instanceof RefusedError)
        if (hasConnectionError) return true
      }
    }
    return false
  }
  /** Sends the unsent answers. If this is already in progress, returns the same promise. */
  const run = () => (currentRun ??= sendAll().finally(() => (currentRun = undefined)))

  return {
    /** Whether some answers are still unsent because the server could not be reached. */
    hasConnectionError: () => hasConnectionError,
    /** Whether the server has refused the answer to this step. */
    isRefused: (key: string) => !hasConnectionError && unsentAnswers.has(key),
    /** Adds the answer and sends all unsent ones. Returns false if this answer is still unsent. */
    async save(answer: SurveyStepAnswer) {
      const hasJoinedRun = currentRun !== undefined
      unsentAnswers.delete(answer.stepKey)
      unsentAnswers.set(answer.stepKey, answer)
      // the run that was already in progress may have stopped before it reached this answer
      if ((await run()) && hasJoinedRun) await run()
      return unsentAnswers.get(answer.stepKey) !== answer
    },
  }
}
