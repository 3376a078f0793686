/** For what belongs to no screen; a screen's own delays end with it: see `useTimers`. */
export const wait = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))
