import { ref } from 'vue'

const MINUTE_MS = 60_000

/** How far the phone's clock is behind the server's, in milliseconds. */
const clockOffsetMs = ref(0)

/**
 * Returns the current time in milliseconds: the phone's, corrected once a response shows that it is more than a minute
 * wrong.
 */
export const getServerTime = () => Date.now() + clockOffsetMs.value

/** Ignores differences of less than a minute: responses take a while to arrive. */
function correctClock(date: number) {
  if (Math.abs(date - getServerTime()) > MINUTE_MS) clockOffsetMs.value = date - Date.now()
}

interface DatedResponse {
  /** When the server responded. Missing if the browser hides it. */
  date?: number
}

/**
 * Sends a request that contains a timestamp. If the server refuses it because the phone's clock is wrong, corrects the
 * time and sends it once more.
 */
export async function sendWithClockCorrection<T extends DatedResponse>(
  sendRequest: () => Promise<T>,
  isRefused: (response: T) => boolean,
): Promise<T> {
  const sentAt = getServerTime()
  const response = await sendRequest()
  if (!response.date) return response
  correctClock(response.date)
  return isRefused(response) && Math.abs(response.date - sentAt) > 2 * MINUTE_MS ? sendRequest() : response
}
