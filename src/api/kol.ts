import { id, list, number, record, text, type Read } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { userId } from '@/utils/server/session'

/** As the list knows them; an application has other words for two of them. */
export type TalentType = 'FOOD' | 'TRAVEL' | 'BUYER' | 'SUPPLY'

const talent = record(
  {},
  {
    userId: id,
    name: text,
    avatar: text,
    type: text,
    /** 0 while it waits for review, 1 once approved. */
    status: number,
    /** The highest comes first. */
    rank: number,
    fansCount: number,
    likesCount: number,
    postsCount: number,
    restaurantCount: number,
  },
)
export type Talent = Read<typeof talent>

/** The talents of one type, and the user's own application. */
export const getKolList = (type: TalentType, signal?: AbortSignal) => backend.get('kol/list', { type }, { read: list(talent), signal })

export interface TalentApplication {
  contact: string
  introduction: string
  type: '' | 'FOOD' | 'TRAVEL' | 'TRADE_BUYER' | 'TRADE_SUPPLY'
  platforms: { platform: string; account: string }[]
}

/** Looks for the user among the talents. Whoever was there before, with an earlier application, stays there. */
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
