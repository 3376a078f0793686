import { expect, test } from 'vitest'
import { questions, search } from './questions'

test.each([
  ['PAYPAL', ['paymentMethods']],
  [' refund ', ['returnPolicy']],
  ['shipping', ['shippingTime']],
  ['(', []],
  ['.*', []],
  ['  ', []],
])('"%s" finds %j', (typed, names) => expect(search(questions(), typed).map(({ name }) => name)).toEqual(names))
