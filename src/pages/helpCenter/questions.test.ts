import { expect, test } from 'vitest'
import { marked, questions, search } from './questions'

test.each([
  ['PAYPAL', ['paymentMethods']],
  [' refund ', ['returnPolicy']],
  ['shipping', ['shippingTime']],
  ['(', []],
  ['.*', []],
  ['  ', []],
])('"%s" finds %j', (typed, names) => expect(search(questions(), typed).map(({ name }) => name)).toEqual(names))

test('what was searched for is marked as it was written, whatever signs it holds', () => {
  expect(marked('We take PayPal, paypal alone', ' PAYPAL ')).toEqual(['We take ', 'PayPal', ', ', 'paypal', ' alone'])
  expect(marked('Really (or not)?', '(or not)?')).toEqual(['Really ', '(or not)?', ''])
})
