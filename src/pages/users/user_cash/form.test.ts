import { expect, test } from 'vitest'
import { validateForm, getInitialValues, toRequest } from './form'

const createForm = (changes: Partial<ReturnType<typeof getInitialValues>> = {}) => ({
  ...getInitialValues(),
  ...changes,
})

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
])('with a minimum of 10 dollars, the error for the amount "%s" is: %s', (money, error) => {
  expect(validateForm(createForm({ way: 'weixin', weixin: { name: 'amina', money } }), '10', 'USD').amount).toBe(error)
})

test('a payout to a bank card requires the holder, the card number, the bank and the amount', () => {
  expect(Object.values(validateForm(createForm(), '0', 'USD')).filter(Boolean)).toEqual([
    "Please enter the card holder's name",
    'Please enter the card number',
    'Please select a bank',
    'Please enter the withdrawal amount',
  ])
})

test('the request contains only the fields of the selected payout method', () => {
  const account = { name: ' amina ', money: '١٢٫٥' }
  const enteredValues = {
    bank: { name: 'Amina', cardum: '6222 0000-1234', bankName: 'Maybank', money: '20' },
    weixin: account,
    alipay: account,
  }
  expect(toRequest({ way: 'bank', ...enteredValues }, 'USD', 'unused')).toEqual({
    extractType: 'bank',
    name: 'Amina',
    cardum: '622200001234',
    bankName: 'Maybank',
    money: '20',
  })
  expect(toRequest({ way: 'weixin', ...enteredValues })).toEqual({
    extractType: 'weixin',
    name: 'amina',
    wechat: 'amina',
    money: '12.5',
    qrcodeUrl: '',
  })
  expect(toRequest({ way: 'alipay', ...enteredValues }, 'USD', '/code.png')).toEqual({
    extractType: 'alipay',
    name: 'amina',
    alipayCode: 'amina',
    money: '12.5',
    qrcodeUrl: '/code.png',
  })
})
