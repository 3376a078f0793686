import type { KeysInGroup } from '@/locale/english'

/** Keys of the texts on this page. */
type TextKey = KeysInGroup<'pointsRule'>

/** Tables of the points that users earn and spend. Each row has a reason and its number of points. */
export const POINT_TABLES: {
  title: TextKey
  columnTitle: TextKey
  isEarned?: true
  rows: readonly (readonly [reason: TextKey, points: number])[]
}[] = [
  {
    title: 'rewardRules',
    columnTitle: 'step',
    isEarned: true,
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
    columnTitle: 'condition',
    isEarned: true,
    rows: [
      ['full80', 10],
      ['full100', 20],
      ['lang3', 10],
    ],
  },
  {
    title: 'usageOwner',
    columnTitle: 'use',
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
    columnTitle: 'use',
    rows: [
      ['useBadge', 50],
      ['useDraw', 30],
      ['useGift', 100],
      ['useActivity', 100],
    ],
  },
]

/** The rows of a table that tells which features restaurant owners and other users may use. It enforces nothing. */
export const FEATURE_PERMISSIONS: readonly (readonly [
  feature: TextKey,
  isOwnerAllowed: boolean,
  isOtherUserAllowed: boolean,
])[] = [
  ['editRestaurant', true, false],
  ['uploadCert', true, false],
  ['uploadPhoto', true, true],
  ['usePoint', true, false],
  ['addRestaurant', true, true],
]
