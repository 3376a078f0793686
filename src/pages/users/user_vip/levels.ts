/** How far a member has come on the bar, whose levels stand at even distances; `levels` are the points from which each is reached, ascending. */
export function standing(levels: readonly number[], experience: number) {
  const reached = levels.filter(level => level <= experience)
  const mark = reached.at(-1)
  if (mark === undefined) return { mark, percent: 0 }
  // one point beyond the last level fills the bar
  const next = levels[reached.length] ?? mark + 1
  const steps = reached.length - 0.5 + (experience - mark) / (next - mark)
  return { mark, percent: Math.min(100, (steps / levels.length) * 100) }
}
