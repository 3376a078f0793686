import { createApp, effectScope } from 'vue'
import { expect, test } from 'vitest'
import { PAGE_KEY } from '@/utils/screen/page'
import { closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { deleteUserInput } from '@/utils/storage/userInput'
import { useDraft } from './draft'

/** Opens the draft of a company form as the given user. */
const open = (user: number, companyName = '') => {
  userId.value = user
  closeAllAndOpen('/pages/tradeLeads/supplier/companyCreate/index')
  const page = getTopPage()!
  const scope = effectScope()
  const draft = createApp({})
    .provide(PAGE_KEY, page)
    .runWithContext(() =>
      scope.run(() => useDraft('supplierDraft', { copy: () => ({ companyName }), fillUntouched: () => {} }))!,
    )
  return { ...draft, page, close: () => scope.stop() }
}

test('a draft belongs to one user, even if another user signs in while it is being saved', async () => {
  const [first, second] = [open(1, 'Salt'), open(2, 'Pepper')]
  expect(await Promise.all([first.save(), second.save()])).toEqual([true, true])
  expect([await open(1).loaded, await open(2).loaded, await open(3).loaded]).toEqual([
    { companyName: 'Salt' },
    { companyName: 'Pepper' },
    undefined,
  ])
  deleteUserInput('1')
  expect([await open(1).loaded, await open(2).loaded]).toEqual([undefined, { companyName: 'Pepper' }])
  await second.clear()
  expect(await open(2).loaded).toBeUndefined()
})

test('a form that is opened again while it is being sent does not restore its draft once it is sent', async () => {
  const form = open(4, 'Salt')
  await form.save()
  let respond = () => {}
  form.page.runningRequests.add(new Promise<void>(resolve => (respond = resolve)).then(form.clear))
  form.close()
  const { loaded } = open(4)
  respond()
  expect(await loaded).toBeUndefined()
})
