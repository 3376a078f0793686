import { list, number, record, text, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** The signed-in user's invitation code, and how often it was used. */
const invitationSummarySchema = record(
  {},
  {
    /** Points earned by invitations. */
    currentIntegral: number,
    invitedCount: number,
    maxInviteCount: number,
    inviteCode: text,
  },
)

/** Returns the signed-in user's invitation code, and how often it was used. */
export const getUserInviteCode = (signal?: AbortSignal) =>
  backend.get('user/invite', undefined, { schema: invitationSummarySchema, signal })

/** Returns pictures with which users can invite others. */
export const spreadBanner = ({ page, limit }: Paging, signal?: AbortSignal) =>
  backend.get(
    'user/spread/banner',
    { page, limit },
    { schema: list(record({ pic: text })), isBackground: true, signal },
  )
