import { expect, test } from 'vitest'
import { openScreen } from '@/test/openScreen'
import { userId } from '@/utils/server/session'
import { deleteUserInput } from '@/utils/storage/userInput'
import { useDraft } from './draft'
import { useFormSubmission } from './formSubmission'

/** Opens a company form with a draft as the given user, and enters a name. */
const open = (user: number, companyName = '', send = async () => true) => {
  userId.value = user
  const { api: screen, close } = openScreen('/pages/tradeLeads/supplier/companyCreate/index', () => {
    const form = useFormSubmission({ getInitialValues: () => ({ companyName: '', price: { min: '' } }), send })
    return { ...form, ...useDraft('supplierDraft', form) }
  })
  if (companyName) screen.form.companyName = companyName
  return { ...screen, close }
}

test('a draft belongs to one user, even if another user signs in while it is being saved', async () => {
  const [first, second] = [open(1, 'Salt'), open(2, 'Pepper')]
  expect(await Promise.all([first.save(), second.save()])).toEqual([true, true])
  expect([await open(1).loaded, await open(2).loaded, await open(3).loaded]).toMatchObject([
    { companyName: 'Salt' },
    { companyName: 'Pepper' },
    undefined,
  ])
  deleteUserInput('1')
  expect([await open(1).loaded, await open(2).loaded]).toMatchObject([undefined, { companyName: 'Pepper' }])
  await second.clear()
  expect(await open(2).loaded).toBeUndefined()
})

test('a form that is opened again while it is being sent does not restore its draft once it is sent', async () => {
  let respond = () => {}
  const sending = new Promise<void>(resolve => (respond = resolve))
  const first = open(4, 'Salt', () => sending.then(first.clear))
  await first.save()
  void first.submit()
  first.close()
  const { loaded } = open(4)
  respond()
  expect(await loaded).toBeUndefined()
})

test('what is changed while the draft is being saved stays, also when the form opens again', async () => {
  const first = open(5, 'Salt')
  const saving = first.save()
  first.form.companyName = ''
  first.form.price.min = '5'
  await saving
  first.close()
  const second = open(5)
  expect(await second.loaded).toEqual({ companyName: 'Salt', price: { min: '' } })
  expect(second.form).toEqual({ companyName: '', price: { min: '5' } })
})
