import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import {
  clearSentCertifications,
  getSentCertification,
  storeSentCertification,
} from '@/services/trade/sentCertification'
import { useAppStore } from '@/store/app'
import { openScreen } from '@/test/openScreen'
import { useCompanyForm } from './companyForm'

setActivePinia(createPinia())

/** Opens a buyer's application, or with `again` the correction of one. */
const openApplication = (again: boolean, send = async () => true) =>
  openScreen('/pages/tradeLeads/buyer/companyCreate/index', () =>
    useCompanyForm({
      role: 'buyer',
      again,
      getInitialValues: () => ({ companyName: '', countryCode: '', phoneCode: '' }),
      send,
    }),
  )

test('submitted values are stored for the next application, unless the user has signed out before the response', async () => {
  const user = useAppStore()
  user.SETUID(1)
  const { form, submit } = openApplication(false).api
  const values = { companyName: 'Meadow', countryCode: 'TR', phoneCode: '90' }
  Object.assign(form, values)
  await submit()
  expect(getSentCertification('buyer')).toEqual(values)
  clearSentCertifications()
  user.LOGOUT()
  await submit()
  expect(getSentCertification('buyer')).toEqual({})
})

test('the draft of a new application does not replace that of a correction, but both are outdated once it is sent', async () => {
  useAppStore().SETUID(3)
  storeSentCertification('buyer', { companyName: 'Meadow' })
  /** Opens the form, and closes it after `run`. */
  async function openForm<T>(
    again: boolean,
    run: (form: { companyName: string }, draft: { save: () => Promise<boolean> }, submit: () => Promise<unknown>) => T,
  ) {
    const { api, close } = openApplication(again)
    await api.draft.loaded
    const result = await run(api.form, api.draft, api.submit)
    close()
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
  storeSentCertification('buyer', { companyName: 'Meadow' })
  let respond = () => {}
  const send = () => new Promise<boolean>(resolve => (respond = () => resolve(true)))
  const { api: first, close } = openApplication(true, send)
  first.form.companyName = 'Meadow Foods'
  await first.draft.loaded
  void first.submit()
  close()
  const second = openApplication(true, send).api
  respond()
  await vi.waitFor(() => expect(second.busy.value).toBe(false))
  expect(second.form.companyName).toBe('Meadow Foods')
})
