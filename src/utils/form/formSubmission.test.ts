import { expect, test, vi } from 'vitest'
import type { PagePath } from '@/config/pages'
import { openScreen } from '@/test/openScreen'
import { useFormSubmission } from './formSubmission'

/** Opens a new page and sets up a form in it. */
function setUp<F extends object>(path: PagePath, useTestForm: () => F) {
  const { api, page, close } = openScreen(path, useTestForm)
  return { ...api, page, close }
}

const open = (send: () => Promise<boolean>, parallel = false) =>
  setUp('/pages/users/feedback/index', () =>
    useFormSubmission({
      getInitialValues: () => ({ name: '' }),
      validate: ({ name }) => ({ name: !name && 'Missing' }),
      send,
      parallel,
    }),
  )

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

test('a form that is opened again while it is being sent stays busy until that has ended, and then has refused input', async () => {
  let respond = (_isSent: boolean) => {}
  const send = vi.fn(() => new Promise<boolean>(resolve => (respond = resolve)))
  const first = open(send)
  first.form.name = 'Salt'
  // such as a search for the user's position
  first.page.runningRequests.add(new Promise(() => {}))
  void first.submit()
  first.close()
  const second = open(send)
  expect([second.busy.value, await second.submit()]).toEqual([true, undefined])
  respond(false)
  await vi.waitFor(() => expect(second.busy.value).toBe(false))
  expect(second.form.name).toBe('Salt')
  expect(send).toHaveBeenCalledOnce()

  // such as a search for the user's position
  second.page.runningRequests.add(new Promise(() => {}))
  second.close()
  const third = open(send)
  expect([third.busy.value, third.form.name]).toEqual([false, 'Salt'])

  void third.submit()
  third.close()
  expect(open(send, true).busy.value).toBe(false)
})

test('with `keepValues`, sent values stay visible, but come back to a new form only with later changes', async () => {
  const openApplication = () =>
    setUp('/pages/square/kols/kol_add/index', () =>
      useFormSubmission({
        getInitialValues: () => ({ name: '', phone: '' }),
        send: async () => true,
        keepValues: true,
      }),
    )
  const first = openApplication()
  Object.assign(first.form, { name: 'Salt', phone: '1' })
  await first.submit()
  expect(first.form).toEqual({ name: 'Salt', phone: '1' })
  first.close()
  const second = openApplication()
  expect(second.form).toEqual({ name: '', phone: '' })
  Object.assign(second.form, { name: 'Salt', phone: '1' })
  await second.submit()
  second.form.phone = '2'
  second.close()
  const third = openApplication()
  expect(third.form).toEqual({ name: 'Salt', phone: '2' })
  // closed while it is being sent
  const request = third.submit()
  third.close()
  await request
  const fourth = openApplication()
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(fourth.form).toEqual({ name: '', phone: '' })
})
