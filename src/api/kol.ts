import { id, list, number, record, text, type Read } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { userId } from '@/utils/server/session'

/** Names used by the list; applications use different names for two of them. */
export type TalentType = 'FOOD' | 'TRAVEL' | 'BUYER' | 'SUPPLY'

const talent = record(
  {},
  {
    userId: id,
    name: text,
    avatar: text,
    type: text,
    /** 0 pending, 1 approved. */
    status: number,
    /** Sorted in descending order. */
    rank: number,
    fansCount: number,
    likesCount: number,
    postsCount: number,
    restaurantCount: number,
  },
)
export type Talent = Read<typeof talent>

/** Returns the talents of one type and the user's own application. */
export const getKolList = (type: TalentType, signal?: AbortSignal) => backend.get('kol/list', { type }, { read: list(talent), signal })

export interface TalentApplication {
  contact: string
  introduction: string
  type: '' | 'FOOD' | 'TRAVEL' | 'TRADE_BUYER' | 'TRADE_SUPPLY'
  platforms: { platform: string; account: string }[]
}

/** Checks whether the user was added to the list of talents. If an earlier application had already put them there, the result is unknown. */
const findApplication = (type: TalentApplication['type']) => async () => {
  const isListed = async () => {
    const { data } = await getKolList((type.replace('TRADE_', '') || 'FOOD') as TalentType)
    return data.some(talent => String(talent.userId) === String(userId.value))
  }
  const wasListed = await isListed()
  return async () => !wasListed && (await isListed()) && SUCCESS
}

export const applyKol = (application: TalentApplication) =>
  backend.post('kol/apply', application, { onLostResponse: { find: findApplication(application.type), otherwise: 'unknown' } })
