/** Downwards, upwards, and back to no order. */
export const nextWay = (way?: 'DESC' | 'ASC') => (way === 'DESC' ? 'ASC' : way === 'ASC' ? undefined : 'DESC')
