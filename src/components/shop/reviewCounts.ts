import type { ReviewCounts } from '@/api/product'

/** Formats a fraction as a percentage, without floating-point errors: 0.57 is "57%", not "56.99999999999999%". */
export const percent = (share = 0) => `${Number((share * 100).toFixed(2))}%`

/** Returns the average rating, rounded to a whole number; 3 if there are no reviews. */
export const getAverageStars = ({ replyStar = 0, sumCount }: ReviewCounts) => (sumCount ? Math.round(replyStar / sumCount) : 3)
