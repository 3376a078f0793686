import { ref } from 'vue'

const MINUTE = 60_000

/** How far the phone's clock is behind the server's, in milliseconds. */
const behind = ref(0)

/** The server's time, as its last answer told it; the phone's until then. For what both have to agree on. */
export const getServerTime = () => Date.now() + behind.value

/** A clock that is right to the minute is left alone: an answer takes a while to come. */
function hear(date: number) {
  if (Math.abs(date - getServerTime()) > MINUTE) behind.value = date - Date.now()
}

interface Answer {
  /** The moment at which the server answered; unknown where a browser hides it. */
  date?: number
}

/**
 * For calls that say when they were sent. The server refuses them when the phone's clock is wrong; its refusal tells
 * the right time, with which they go out once more.
 */
export async function sendWithClockCorrection<T extends Answer>(ask: () => Promise<T>, isRefused: (answer: T) => boolean): Promise<T> {
  const sent = getServerTime()
  const answer = await ask()
  if (!answer.date) return answer
  hear(answer.date)
  return isRefused(answer) && Math.abs(answer.date - sent) > 2 * MINUTE ? ask() : answer
}
