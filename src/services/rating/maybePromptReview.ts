import type { ReviewEvent } from './reviewRules'

/** Records what the user has done, then asks them to rate the app in the app store, if the rules allow it. */
export async function maybePromptReview(...events: ReviewEvent[]) {
  const { reviewPrompt } = await import('./reviewPrompt')
  events.forEach(event => reviewPrompt.record(event, true))
  await reviewPrompt.promptReview()
}
