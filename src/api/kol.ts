import { id, list, number, record, text, type Infer } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { userId } from '@/utils/server/session'

/** The field in which a talent is well known. `TalentApplication` has other names for the last two. */
export type TalentType = 'FOOD' | 'TRAVEL' | 'BUYER' | 'SUPPLY'

const talentSchema = record(
  {},
  {
    userId: id,
    name: text,
    avatar: text,
    type: text,
    /** 0 pending, 1 approved. */
    status: number,
    /** Talents with a higher rank come first. */
    rank: number,
    fansCount: number,
    likesCount: number,
    postsCount: number,
    restaurantCount: number,
  },
)
/** A well-known user, such as a food or travel influencer. */
export type Talent = Infer<typeof talentSchema>

/** Returns the talents of one type, and the user's own application of any type while it is pending. */
export const getKolList = (type: TalentType, signal?: AbortSignal) =>
  backend.get('kol/list', { type }, { schema: list(talentSchema), signal })

/** A user's application to be listed as a talent. */
export interface TalentApplication {
  contact: string
  introduction: string
  type: '' | 'FOOD' | 'TRAVEL' | 'TRADE_BUYER' | 'TRADE_SUPPLY'
  platforms: { platform: string; account: string }[]
}

/**
 * For a lost response: checks whether the user is now in the list of talents. Proves nothing if an earlier application
 * had already put them there.
 */
const findApplication = (type: TalentApplication['type']) => async () => {
  const isListed = async () => {
    const { data } = await getKolList((type.replace('TRADE_', '') || 'FOOD') as TalentType)
    return data.some(talent => String(talent.userId) === String(userId.value))
  }
  const wasListed = await isListed()
  return async () => !wasListed && (await isListed()) && SUCCESS
}

/** Applies for the signed-in user to be listed as a talent. */
export const applyKol = (application: TalentApplication) =>
  backend.post('kol/apply', application, { onLostResponse: findApplication(application.type) })
