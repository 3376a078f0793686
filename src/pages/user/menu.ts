import type { ProfileMenuEntry } from '@/api/user'

const SUPPORT_PATH = '/pages/service/index'
const PROMOTER_CENTRE_PATH = '/pages/users/user_spread_user/index'

/**
 * Hides customer service, for which the page has an entry of its own, and the promoter centre unless the user is a
 * promoter.
 */
const isEntryShown = ({ url }: ProfileMenuEntry, isPromoter: boolean) =>
  url !== SUPPORT_PATH && (url !== PROMOTER_CENTRE_PATH || isPromoter)

/**
 * Groups the menu entries of the Profile page by heading, in the server's order. Entries without a heading come first.
 */
export function groupMenuEntries(
  entries: readonly ProfileMenuEntry[],
  isPromoter = false,
): [heading: string, entries: ProfileMenuEntry[]][] {
  const groups = new Map<string, ProfileMenuEntry[]>([['', []]])
  for (const entry of entries.filter(menuEntry => isEntryShown(menuEntry, isPromoter))) {
    const heading = entry.group ?? ''
    groups.set(heading, [...(groups.get(heading) ?? []), entry])
  }
  return [...groups]
}

/**
 * Returns the URL of the icon for the page's own customer service entry. It is taken from the server's entry, which
 * `isEntryShown` hides.
 */
export const getSupportIconUrl = (entries: readonly ProfileMenuEntry[]) =>
  entries.findLast(({ url }) => url.includes('service'))?.pic
