import type { ReviewEvent } from './reviewRules'

/** Something went well for the user: it counts, for more than one thing perhaps, and may lead to the question for a store rating. */
export async function maybePromptReview(...events: ReviewEvent[]) {
  const { reviewPrompt } = await import('./reviewPrompt')
  events.forEach(event => reviewPrompt.record(event, true))
  await reviewPrompt.promptReview()
}
