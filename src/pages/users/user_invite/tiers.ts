/** Points per invited friend, by the number invited before. `phase` selects the tier's texts. */
export const TIERS = [
  { phase: 1, upTo: 10, points: 200 },
  { phase: 2, upTo: 20, points: 100 },
  { phase: 3, upTo: Number.POSITIVE_INFINITY, points: 50 },
] as const

export const tierOf = (invited: number) => TIERS.find(({ upTo }) => invited <= upTo) ?? TIERS[0]

/** In percent, at most 100. */
export const progressOf = (invited: number, most: number) => (most > 0 ? Math.min(100, (invited / most) * 100) : 0)
