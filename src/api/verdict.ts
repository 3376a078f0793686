import type { Reader } from '@/utils/server/read'

/** What is known about one ingredient, dish or restaurant. Nothing in the app guesses one, or joins several into one. */
export type Verdict = 'halal' | 'doubt' | 'haram' | 'unknown'

const WORDS: Record<string, Verdict> = { HALAL: 'halal', DOUBT: 'doubt', HARAM: 'haram' }

/** The server's word for an ingredient. A missing or new one says nothing. */
export const verdict: Reader<Verdict> & ((value: unknown) => Verdict) = value => (Object.hasOwn(WORDS, String(value)) ? WORDS[String(value)]! : 'unknown')

/** Judged from a photo as true or false; anything else leaves it open. */
export const verdictFromBoolean = (value: unknown): Verdict => (value === true ? 'halal' : value === false ? 'haram' : 'doubt')

/** The same in former scans, as 1 or 0. */
export const verdictFromNumber = (value: unknown): Verdict => (value === 1 ? 'halal' : value === 0 ? 'haram' : 'unknown')
