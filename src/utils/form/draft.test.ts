import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { userId } from '@/utils/server/session'
import { deleteUserInput } from '@/utils/storage/userInput'
import { useDraft } from './draft'

/** Opens the draft of a company form as the given user. */
const open = (user: number, companyName = '') => {
  userId.value = user
  return effectScope().run(() => useDraft('supplierDraft', { copy: () => ({ companyName }), fillUntouched: () => {} }))!
}

test('a draft belongs to one user, even if another user signs in while it is being saved', async () => {
  const [first, second] = [open(1, 'Salt'), open(2, 'Pepper')]
  expect(await Promise.all([first.save(), second.save()])).toEqual([true, true])
  expect([await open(1).loaded, await open(2).loaded, await open(3).loaded]).toEqual([{ companyName: 'Salt' }, { companyName: 'Pepper' }, undefined])
  deleteUserInput('1')
  expect([await open(1).loaded, await open(2).loaded]).toEqual([undefined, { companyName: 'Pepper' }])
  await second.clear()
  expect(await open(2).loaded).toBeUndefined()
})
