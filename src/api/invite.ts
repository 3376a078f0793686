import { list, number, record, text, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** The signed-in user's invitation statistics. */
const invitations = record(
  {},
  {
    /** Points earned by invitations. */
    currentIntegral: number,
    invitedCount: number,
    maxInviteCount: number,
    inviteCode: text,
  },
)

export const getUserInviteCode = (signal?: AbortSignal) => backend.get('user/invite', undefined, { read: invitations, signal })

/** Returns the pictures for invitations. */
export const spreadBanner = ({ page, limit }: Paging, signal?: AbortSignal) =>
  backend.get('user/spread/banner', { page, limit }, { read: list(record({ pic: text })), isBackground: true, signal })
