import type { Schema } from '@/utils/server/read'

/**
 * Whether an ingredient, dish or restaurant is halal. It always comes from the server: the app never guesses it or
 * derives it from other verdicts.
 */
export type HalalVerdict = 'halal' | 'doubt' | 'haram' | 'unknown'

const VERDICTS: Record<string, HalalVerdict> = { HALAL: 'halal', DOUBT: 'doubt', HARAM: 'haram' }

/** Reads the verdict of an ingredient: "HALAL", "DOUBT" or "HARAM". Any other value means "unknown". */
export const verdictSchema: Schema<HalalVerdict> & ((value: unknown) => HalalVerdict) = value =>
  Object.hasOwn(VERDICTS, String(value)) ? VERDICTS[String(value)]! : 'unknown'

/** Reads the verdict of a photographed dish or restaurant: true or false. Any other value means "doubt". */
export const verdictFromBoolean = (value: unknown): HalalVerdict =>
  value === true ? 'halal' : value === false ? 'haram' : 'doubt'

/** Reads the verdict of a quick scan in the history: 1 or 0. Any other value means "unknown". */
export const verdictFromNumber = (value: unknown): HalalVerdict =>
  value === 1 ? 'halal' : value === 0 ? 'haram' : 'unknown'
