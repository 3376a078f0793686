import { expect, test } from 'vitest'
import { openDialogs } from '@/utils/screen/dialogs'
import { NoResponseError } from '@/utils/server/errors'
import { userId } from '@/utils/server/session'
import { sendMoney } from './sendMoney'

test('a lost payment is asked about once, but again before the same order is paid', async () => {
  userId.value = 1
  async function pay(orderNo: string, send = async () => 'paid') {
    const payment = sendMoney({ kind: 'payment', orderNo, amount: 10, currency: 'USD' }, send)
    const question = openDialogs[0]
    ;(question?.answer as ((isConfirmed: boolean) => void) | undefined)?.(true)
    return [await payment.catch(() => 'lost'), Boolean(question)]
  }
  const lose = () => Promise.reject(new NoResponseError())
  expect(await pay('A', lose)).toEqual(['lost', false])
  expect(await pay('B')).toEqual(['paid', true])
  expect(await pay('C')).toEqual(['paid', false])
  expect(await pay('A')).toEqual(['paid', true])
})
