import type { Talent, TalentType } from '@/api/kol'
import type { TextKey } from '@/locale/english'
import { getInitial, hashName, type GeneratedAvatar } from '@/utils/text/avatar'

/** Titles of the talent types, in display order. */
export const TALENT_TYPES: Record<TalentType, TextKey> = {
  FOOD: 'kolList.typeFood',
  TRAVEL: 'kolList.typeTravel',
  BUYER: 'kolList.typeBuyer',
  SUPPLY: 'kolList.typeSupply',
}

/** Returns the approved talents of a type. A larger `rank` comes first. */
export const getRankedTalents = (talents: readonly Talent[], type: TalentType) =>
  talents.filter(talent => talent.status === 1 && talent.type === type).sort((a, b) => (b.rank ?? 0) - (a.rank ?? 0))

/** Returns the initial and its background colour for a talent without a picture. */
export const getTalentAvatar = (name?: string | null): GeneratedAvatar => ({
  initial: getInitial(name ?? ''),
  bgColor: `hsl(${hashName(name ?? '') % 360}, 70%, 55%)`,
})
