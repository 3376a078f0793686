import type { Reader } from '@/utils/server/read'

/** The assessment of one ingredient, dish or restaurant. The app never guesses one or combines several. */
export type Verdict = 'halal' | 'doubt' | 'haram' | 'unknown'

const WORDS: Record<string, Verdict> = { HALAL: 'halal', DOUBT: 'doubt', HARAM: 'haram' }

/** Reads an ingredient's verdict. Missing and unrecognised values mean unknown. */
export const verdict: Reader<Verdict> & ((value: unknown) => Verdict) = value => (Object.hasOwn(WORDS, String(value)) ? WORDS[String(value)]! : 'unknown')

/** Reads the verdict of a photo: true or false; any other value means doubtful. */
export const verdictFromBoolean = (value: unknown): Verdict => (value === true ? 'halal' : value === false ? 'haram' : 'doubt')

/** Reads the verdict of an older scan: 1 or 0; any other value means unknown. */
export const verdictFromNumber = (value: unknown): Verdict => (value === 1 ? 'halal' : value === 0 ? 'haram' : 'unknown')
