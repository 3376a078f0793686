import type { ReviewCounts } from '@/api/product'

/** Formats a number from 0 to 1 as a percentage, with up to two decimals: 0.57 is "57%". */
export const formatPercent = (share = 0) => `${Number((share * 100).toFixed(2))}%`

/** Returns the average rating, rounded to a whole number; 3 if there are no reviews. */
export const getAverageStars = ({ replyStar = 0, sumCount }: ReviewCounts) =>
  sumCount ? Math.round(replyStar / sumCount) : 3
