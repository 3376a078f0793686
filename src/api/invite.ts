import { list, number, record, text, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** How far the signed-in user has come with inviting friends. */
const invitations = record(
  {},
  {
    /** Points earned by it. */
    currentIntegral: number,
    invitedCount: number,
    maxInviteCount: number,
    inviteCode: text,
  },
)

export const getUserInviteCode = (signal?: AbortSignal) => backend.get('user/invite', undefined, { read: invitations, signal })

/** Pictures that go with an invitation. */
export const spreadBanner = ({ page, limit }: Paging, signal?: AbortSignal) =>
  backend.get('user/spread/banner', { page, limit }, { read: list(record({ pic: text })), isBackground: true, signal })
