import type { ReviewCounts } from '@/api/product'

/** A share of 1 in percent, without the dust of binary fractions: 0.57 is "57%". */
export const percent = (share = 0) => `${Number((share * 100).toFixed(2))}%`

/** The stars of all reviews, as a whole number; three where nobody has said anything. */
export const getAverageStars = ({ replyStar = 0, sumCount }: ReviewCounts) => (sumCount ? Math.round(replyStar / sumCount) : 3)
