import { createPinia } from 'pinia'
import { createApp, effectScope } from 'vue'
import { expect, test } from 'vitest'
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
