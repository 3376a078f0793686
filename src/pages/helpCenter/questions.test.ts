import { expect, test } from 'vitest'
import { getQuestions, searchQuestions } from './questions'

test.each([
  ['PAYPAL', ['paymentMethods']],
  [' refund ', ['returnPolicy']],
  ['shipping', ['shippingTime']],
  ['(', []],
  ['.*', []],
  ['  ', []],
])('a search for "%s" finds the questions %j', (query, names) =>
  expect(searchQuestions(getQuestions(), query).map(({ name }) => name)).toEqual(names),
)
