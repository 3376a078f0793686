export interface LetterGroup<T> {
  letter: string
  items: T[]
}

/** The rows one of whose texts holds the query, in any letter case. */
export function matching<T>(rows: readonly T[], query: string, textsOf: (row: T) => readonly (string | undefined)[]) {
  const wanted = query.trim().toLowerCase()
  return wanted ? rows.filter(row => textsOf(row).some(text => text?.toLowerCase().includes(wanted))) : rows
}

/** Rows under the first letter of their text, both in the order of the language. */
export function letterGroups<T>(rows: readonly T[], textOf: (row: T) => string, language: string): LetterGroup<T>[] {
  const { compare } = new Intl.Collator(language)
  const groups = new Map<string, T[]>()
  for (const row of [...rows].sort((a, b) => compare(textOf(a), textOf(b)))) {
    const letter = [...textOf(row)][0]?.toUpperCase() ?? '#'
    const items = groups.get(letter)
    if (items) items.push(row)
    else groups.set(letter, [row])
  }
  return [...groups].map(([letter, items]) => ({ letter, items })).sort((a, b) => compare(a.letter, b.letter))
}
