import { expect, test } from 'vitest'
import { getBargainStatus } from './bargainStatus'

/** status code | remaining amount | the owner's buttons | a visitor's buttons */
test.each([
  [0, 5, '', ''],
  [1, 5, 'start', ''],
  [1, 0, '', ''],
  [2, 5, '', ''],
  [3, 5, '', ''],
  [4, 0, 'list pay', 'join'],
  [4, 0.01, '', ''],
  [5, 5, '', 'help'],
  [5, 0, '', ''],
  [6, 5, '', 'join'],
  [7, 5, '', 'join'],
  [8, 0, 'list records', ''],
  [9, 0, 'list', ''],
  [10, 0, '', ''],
])(
  'with status %s and a remaining amount of %s, the owner gets the buttons "%s" and a visitor "%s"',
  (bargainStatus, surplusPrice, owner, visitor) => {
    const getActions = (isOwner: boolean) =>
      getBargainStatus({ bargainStatus, surplusPrice }, isOwner).actions.join(' ')
    expect([getActions(true), getActions(false)]).toEqual([owner, visitor])
  },
)
