import { expect, test } from 'vitest'
import { openDialogs } from '@/utils/screen/dialogs'
import { NoResponseError, RefusedError } from '@/utils/server/errors'
import { userId } from '@/utils/server/session'
import { sendMoney } from './sendMoney'

test('a lost payment is asked about once, and once more before the same order is paid', async () => {
  userId.value = 1
  async function pay(orderNo: string, send = async () => 'paid') {
    const payment = sendMoney({ kind: 'payment', orderNo, amount: 10, currency: 'USD' }, send)
    const question = openDialogs[0]
    ;(question?.answer as ((isConfirmed: boolean) => void) | undefined)?.(true)
    return [await payment.catch(error => error.message), Boolean(question)]
  }
  const lose = () => Promise.reject(new NoResponseError())
  const refuse = () => Promise.reject(new RefusedError('Busy'))
  expect(await pay('A', lose)).toEqual([expect.stringContaining('may have arrived'), false])
  expect(await pay('B')).toEqual(['paid', true])
  expect(await pay('C')).toEqual(['paid', false])
  expect(await pay('A', refuse)).toEqual(['Busy', true])
  expect(await pay('A')).toEqual(['paid', false])
})

test('a payout that is lost after the user has agreed to another one is asked about again', async () => {
  userId.value = 2
  const send = (sending: Promise<string>) => sendMoney({ kind: 'payout', amount: 10 }, () => sending)
  let lose = () => {}
  const lost = send(new Promise((_, reject) => (lose = () => reject(new NoResponseError()))))
  const other = send(Promise.resolve('sent'))
  ;(openDialogs[0]!.answer as (isConfirmed: boolean) => void)(true)
  expect(await other).toBe('sent')
  lose()
  await expect(lost).rejects.toThrow('may have arrived')
  void send(Promise.resolve('sent'))
  expect(openDialogs).toHaveLength(1)
})
