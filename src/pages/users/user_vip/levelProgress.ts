/**
 * Returns the member's current level, and how far the progress bar is filled, in percent. Each level is given as the
 * points that it requires, in ascending order. On the bar, all levels have the same distance.
 */
export function getLevelProgress(levels: readonly number[], experience: number) {
  const reachedLevels = levels.filter(level => level <= experience)
  const currentLevel = reachedLevels.at(-1)
  if (currentLevel === undefined) return { currentLevel, percent: 0 }
  // after the last level there is no next one, so a single point more fills the bar
  const nextLevel = levels[reachedLevels.length] ?? currentLevel + 1
  const levelPosition = reachedLevels.length - 0.5 + (experience - currentLevel) / (nextLevel - currentLevel)
  return { currentLevel, percent: Math.min(100, (levelPosition / levels.length) * 100) }
}
