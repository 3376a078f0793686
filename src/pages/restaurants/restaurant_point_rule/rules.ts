import type { KeysIn } from '@/locale/english'

type Key = KeysIn<'pointsRule'>

/** How points are earned and spent. */
export const POINTS: { title: Key; what: Key; earned?: true; rows: readonly (readonly [Key, number])[] }[] = [
  {
    title: 'rewardRules',
    what: 'step',
    earned: true,
    rows: [
      ['stepBasic', 10],
      ['stepTime', 5],
      ['stepPhoto', 10],
      ['stepPhone', 5],
      ['stepCategory', 5],
      ['stepCert', 20],
      ['stepSubmit', 20],
      ['stepMultiLang', 5],
    ],
  },
  {
    title: 'tierBonus',
    what: 'condition',
    earned: true,
    rows: [
      ['full80', 10],
      ['full100', 20],
      ['lang3', 10],
    ],
  },
  {
    title: 'usageOwner',
    what: 'use',
    rows: [
      ['useTop', 50],
      ['useRecommend', 100],
      ['usePromo', 20],
      ['useBanner', 200],
      ['useEvent', 100],
    ],
  },
  {
    title: 'usageGeneral',
    what: 'use',
    rows: [
      ['useBadge', 50],
      ['useDraw', 30],
      ['useGift', 100],
      ['useActivity', 100],
    ],
  },
]

/** Permissions of restaurant owners and of other users. */
export const PERMISSIONS: readonly (readonly [Key, owner: boolean, general: boolean])[] = [
  ['editRestaurant', true, false],
  ['uploadCert', true, false],
  ['uploadPhoto', true, true],
  ['usePoint', true, false],
  ['addRestaurant', true, true],
]
