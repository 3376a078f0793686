import { expect, test } from 'vitest'
import { faultsOf, freshForm, requestOf } from './form'

const form = (changes: Partial<ReturnType<typeof freshForm>> = {}) => ({ ...freshForm(), ...changes })

test.each([
  ['', 'Please enter the withdrawal amount'],
  ['.', 'Withdrawal amount should be up to 2 decimal places'],
  ['12.3456', 'Withdrawal amount should be up to 2 decimal places'],
  ['12.345', '“12.345” can be read in two ways. Please write 12345 or 12.35'],
  ['-12', 'Withdrawal amount should be up to 2 decimal places'],
  ['1e3', 'Withdrawal amount should be up to 2 decimal places'],
  ['1,250', '“1,250” can be read in two ways. Please write 1250 or 1.25'],
  ['9.99', 'Withdrawal amount cannot be less than $10.00'],
  ['.5', 'Withdrawal amount cannot be less than $10.00'],
  ['10', false],
  ['12.', false],
  ['12,34', false],
  ['١٢٫٥', false],
])('with 10 dollars as the least, "%s" is told: %s', (money, fault) => {
  expect(faultsOf(form({ way: 'weixin', weixin: { name: 'amina', money } }), '10', 'USD').amount).toBe(fault)
})

test('a card needs its holder, number and bank, in this order', () => {
  expect(Object.values(faultsOf(form(), '0', 'USD')).filter(Boolean)).toEqual([
    "Please enter the card holder's name",
    'Please enter the card number',
    'Please select a bank',
    'Please enter the withdrawal amount',
  ])
})

test('each way to be paid sends its own fields', () => {
  const account = { name: ' amina ', money: '١٢٫٥' }
  const filled = { bank: { name: 'Amina', cardum: '6222 0000-1234', bankName: 'Maybank', money: '20' }, weixin: account, alipay: account }
  expect(requestOf({ way: 'bank', ...filled }, 'USD', 'unused')).toEqual({ extractType: 'bank', name: 'Amina', cardum: '622200001234', bankName: 'Maybank', money: '20' })
  expect(requestOf({ way: 'weixin', ...filled })).toEqual({ extractType: 'weixin', name: 'amina', wechat: 'amina', money: '12.5', qrcodeUrl: '' })
  expect(requestOf({ way: 'alipay', ...filled }, 'USD', '/code.png')).toEqual({ extractType: 'alipay', name: 'amina', alipayCode: 'amina', money: '12.5', qrcodeUrl: '/code.png' })
})
