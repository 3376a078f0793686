import type { ProfileMenuEntry } from '@/api/user'

const SUPPORT_PATH = '/pages/service/index'
const PROMOTER_CENTRE = '/pages/users/user_spread_user/index'

/** Customer service has its own entry on the page, and the promoter centre is only for promoters. */
const isShown = ({ url }: ProfileMenuEntry, isPromoter: boolean) => url !== SUPPORT_PATH && (url !== PROMOTER_CENTRE || isPromoter)

/** Groups the entries by heading, in the server's order; entries without a heading come first. */
export function groupMenu(entries: readonly ProfileMenuEntry[], isPromoter = false): [heading: string, entries: ProfileMenuEntry[]][] {
  const groups = new Map<string, ProfileMenuEntry[]>([['', []]])
  for (const entry of entries.filter(one => isShown(one, isPromoter))) {
    const heading = entry.group ?? ''
    groups.set(heading, [...(groups.get(heading) ?? []), entry])
  }
  return [...groups]
}

/** The menu response also contains the icon for customer service. */
export const supportPicture = (entries: readonly ProfileMenuEntry[]) => entries.findLast(({ url }) => url.includes('service'))?.pic
