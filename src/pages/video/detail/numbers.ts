/** Shortens a count, for example to "6.7K" or "1.2M". */
export function formatCount(count: number) {
  if (count >= 1_000_000) return `${(count / 1_000_000).toFixed(1)}M`
  return count >= 1000 ? `${(count / 1000).toFixed(1)}K` : String(count)
}

/** Formats a time as minutes and seconds, for example "01:15". */
export const formatDuration = (seconds: number) =>
  [seconds / 60, seconds % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')
