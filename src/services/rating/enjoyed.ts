import type { ReviewEvent } from './reviewRules'

/** Something went well for the user: it counts, and may lead to the question for a store rating. */
export async function enjoyed(event: ReviewEvent) {
  const { reviewPrompt } = await import('./reviewPrompt')
  reviewPrompt.record(event, true)
  await reviewPrompt.promptReview()
}
