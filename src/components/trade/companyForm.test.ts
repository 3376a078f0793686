import { createPinia } from 'pinia'
import { createApp, effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import {
  clearSentCertifications,
  getSentCertification,
  storeSentCertification,
} from '@/services/trade/sentCertification'
import { useAppStore } from '@/store/app'
import { PAGE_KEY } from '@/utils/screen/page'
import { openPage, getTopPage } from '@/utils/screen/pageStack'
import { useCompanyForm } from './companyForm'

const app = createApp({}).use(createPinia())

test('submitted values are stored for the next application, unless the user has signed out before the response', async () => {
  const user = useAppStore()
  user.SETUID(1)
  openPage('/pages/tradeLeads/buyer/companyCreate/index')
  const page = Object.assign(getTopPage()!, { user: '1' })
  const getInitialValues = () => ({ companyName: 'Meadow', countryCode: 'TR', phoneCode: '90' })
  const { submit } = app
    .provide(PAGE_KEY, page)
    .runWithContext(() =>
      effectScope().run(() =>
        useCompanyForm({ role: 'buyer', again: false, getInitialValues, send: async () => true }),
      )!,
    )
  await submit()
  expect(getSentCertification('buyer')).toEqual(getInitialValues())
  clearSentCertifications()
  user.LOGOUT()
  await submit()
  expect(getSentCertification('buyer')).toEqual({})
})

test('the draft of a new application does not replace that of a correction, but both are outdated once it is sent', async () => {
  useAppStore().SETUID(3)
  openPage('/pages/tradeLeads/buyer/companyCreate/index')
  const page = Object.assign(getTopPage()!, { user: '3' })
  app.provide(PAGE_KEY, page)
  storeSentCertification('buyer', { companyName: 'Meadow' })
  /** Opens the form, and closes it after `run`. */
  async function openForm<T>(
    again: boolean,
    run: (form: { companyName: string }, draft: { save: () => Promise<boolean> }, submit: () => Promise<unknown>) => T,
  ) {
    const scope = effectScope()
    const getInitialValues = () => ({ companyName: '', countryCode: '', phoneCode: '' })
    const { form, draft, submit } = app.runWithContext(() =>
      scope.run(() => useCompanyForm({ role: 'buyer', again, getInitialValues, send: async () => true }))!,
    )
    await draft.loaded
    const result = await run(form, draft, submit)
    scope.stop()
    return result
  }
  const saveDraft = (again: boolean, companyName: string) =>
    openForm(again, (form, draft) => {
      form.companyName = companyName
      return draft.save()
    })
  await saveDraft(true, 'Meadow Ltd')
  await saveDraft(false, 'Cedar')
  expect(await openForm(true, form => form.companyName)).toBe('Meadow Ltd')
  await openForm(true, (_form, _draft, submit) => submit())
  expect(await openForm(false, form => form.companyName)).toBe('Cedar')
  await saveDraft(true, 'Meadow Ltd')
  await openForm(true, form => void (form.companyName = 'Meadow Inc'))
  await openForm(false, (_form, _draft, submit) => submit())
  expect(await openForm(true, form => form.companyName)).toBe('Cedar')
})

test('a correction that is opened again while it is being sent shows what was sent, not the values before', async () => {
  useAppStore().SETUID(4)
  openPage('/pages/tradeLeads/buyer/companyCreate/index')
  app.provide(PAGE_KEY, Object.assign(getTopPage()!, { user: '4' }))
  storeSentCertification('buyer', { companyName: 'Meadow' })
  let respond = () => {}
  const send = () => new Promise<boolean>(resolve => (respond = () => resolve(true)))
  const getInitialValues = () => ({ companyName: '', countryCode: '', phoneCode: '' })
  const openForm = (scope = effectScope()) => ({
    ...app.runWithContext(() =>
      scope.run(() => useCompanyForm({ role: 'buyer', again: true, getInitialValues, send }))!,
    ),
    close: () => scope.stop(),
  })
  const first = openForm()
  first.form.companyName = 'Meadow Foods'
  await first.draft.loaded
  void first.submit()
  first.close()
  const second = openForm()
  respond()
  await vi.waitFor(() => expect(second.busy.value).toBe(false))
  expect(second.form.companyName).toBe('Meadow Foods')
})
