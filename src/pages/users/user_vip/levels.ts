/** The progress on the bar, on which levels are evenly spaced. `levels` are the points required for each level, ascending. */
export function standing(levels: readonly number[], experience: number) {
  const reached = levels.filter(level => level <= experience)
  const mark = reached.at(-1)
  if (mark === undefined) return { mark, percent: 0 }
  // beyond the last level, one more point fills the bar
  const next = levels[reached.length] ?? mark + 1
  const steps = reached.length - 0.5 + (experience - mark) / (next - mark)
  return { mark, percent: Math.min(100, (steps / levels.length) * 100) }
}
