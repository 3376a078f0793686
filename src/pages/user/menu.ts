import type { ProfileMenuEntry } from '@/api/user'

const SUPPORT = '/pages/service/index'
const PROMOTER_CENTRE = '/pages/users/user_spread_user/index'

/** The support has an entry of its own on the tab; the promoter centre is for promoters. */
const isShown = ({ url }: ProfileMenuEntry, isPromoter: boolean) => url !== SUPPORT && (url !== PROMOTER_CENTRE || isPromoter)

/** The entries under each heading, in the server's order; those without one come first. */
export function groupMenu(entries: readonly ProfileMenuEntry[], isPromoter = false): [heading: string, entries: ProfileMenuEntry[]][] {
  const groups = new Map<string, ProfileMenuEntry[]>([['', []]])
  for (const entry of entries.filter(one => isShown(one, isPromoter))) {
    const heading = entry.group ?? ''
    groups.set(heading, [...(groups.get(heading) ?? []), entry])
  }
  return [...groups]
}

/** The support's picture comes with the menu. */
export const supportPicture = (entries: readonly ProfileMenuEntry[]) => entries.findLast(({ url }) => url.includes('service'))?.pic
