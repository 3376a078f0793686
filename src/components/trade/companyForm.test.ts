import { createPinia } from 'pinia'
import { createApp, effectScope } from 'vue'
import { expect, test } from 'vitest'
import { clearSentCertifications, getSentCertification } from '@/services/trade/sentCertification'
import { useAppStore } from '@/store/app'
import { PAGE_KEY } from '@/utils/screen/page'
import { openPage, getTopPage } from '@/utils/screen/pageStack'
import { useCompanyForm } from './companyForm'

test('submitted values are stored for the next application, unless the user has signed out before the response', async () => {
  const app = createApp({}).use(createPinia())
  const user = useAppStore()
  user.SETUID(1)
  openPage('/pages/tradeLeads/buyer/companyCreate/index')
  const page = Object.assign(getTopPage()!, { user: '1' })
  const getInitialValues = () => ({ companyName: 'Meadow', countryCode: 'TR', phoneCode: '90' })
  const { submit } = app
    .provide(PAGE_KEY, page)
    .runWithContext(() => effectScope().run(() => useCompanyForm({ role: 'buyer', again: false, getInitialValues, send: async () => true }))!)
  await submit()
  expect(getSentCertification('buyer')).toEqual(getInitialValues())
  clearSentCertifications()
  user.LOGOUT()
  await submit()
  expect(getSentCertification('buyer')).toEqual({})
})
