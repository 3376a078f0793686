import { createApp, effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { PAGE_KEY } from '@/utils/screen/page'
import { getTopPage, openPage } from '@/utils/screen/pageStack'
import { useFormSubmission } from './formSubmission'

function open(send: () => Promise<boolean>) {
  openPage('/pages/users/feedback/index')
  const page = getTopPage()!
  const screen = createApp({})
    .provide(PAGE_KEY, page)
    .runWithContext(() => effectScope().run(() => useFormSubmission({ getInitialValues: () => ({ name: '' }), validate: ({ name }) => ({ name: !name && 'Missing' }), send }))!)
  return { ...screen, page }
}

test('an invalid form is not sent, and a valid one has only one request at a time', async () => {
  const send = vi.fn(async () => true)
  const { form, submit } = open(send)
  expect(await submit()).toBe(false)
  expect(send).not.toHaveBeenCalled()
  form.name = 'Salt'
  expect(await Promise.all([submit(), submit()])).toEqual([true, undefined])
  expect(send).toHaveBeenCalledOnce()
  expect(form.name).toBe('')
})

test('the values are kept if nothing was sent, if sending failed and while the page is closing', async () => {
  const send = vi.fn(async () => true)
  const { form, submit, page } = open(send)
  form.name = 'Salt'
  send.mockResolvedValueOnce(false)
  expect(await submit()).toBe(false)
  expect(form.name).toBe('Salt')
  send.mockRejectedValueOnce(new Error('Lost'))
  expect(await submit()).toBeUndefined()
  expect(form.name).toBe('Salt')
  send.mockImplementationOnce(async () => (page.isClosing = true))
  expect(await submit()).toBe(true)
  expect(form.name).toBe('Salt')
})
