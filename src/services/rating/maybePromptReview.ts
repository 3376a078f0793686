import type { ReviewEvent } from './reviewRules'

/** Records successful actions of the user, then asks for a store rating if the rules allow it. */
export async function maybePromptReview(...events: ReviewEvent[]) {
  const { reviewPrompt } = await import('./reviewPrompt')
  events.forEach(event => reviewPrompt.record(event, true))
  await reviewPrompt.promptReview()
}
