import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { useAppStore } from '@/store/app'
import { openPage, openPages, closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { showPaymentResult } from './useOrder'

test('a payment result is shown after the user has left the checkout, but not to another user', () => {
  setActivePinia(createPinia())
  const store = useAppStore()
  for (const nextUserId of [1, 2]) {
    store.LOGIN({ token: 'token' })
    store.SETUID(1)
    closeAllAndOpen('/pages/index/index')
    openPage('/pages/users/order_confirm/index')
    const checkout = getTopPage()!
    checkout.user = '1'
    closeAllAndOpen('/pages/index/index')
    store.LOGOUT()
    store.LOGIN({ token: 'another' })
    store.SETUID(nextUserId)
    showPaymentResult(checkout, { order_id: 7, status: 1 })
    expect(openPages.value.map(({ path }) => path)).toEqual([
      '/pages/index/index',
      ...(nextUserId === 1 ? ['/pages/order_pay_status/index'] : []),
    ])
  }
})
