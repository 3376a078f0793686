import { expect, test } from 'vitest'
import { parseAccount, parsePhone } from './phoneRules'

/** Calling code, national number, and ways to write it. */
test.each([
  ['60', '123456789', ['012-345 6789', '12-345 6789', '+60 12-345 6789', '0060123456789']],
  ['971', '501234567', ['050 123 4567', '50 123 4567', '+971 50 123 4567', '971501234567']],
  ['966', '501234567', ['0501234567', '50 123 4567', '+966 50 123 4567', '00966 50 123 4567']],
  [
    '49',
    '15123456789',
    [
      '0151 23456789',
      '0151/234 567 89',
      '0151 2345/6789',
      '0049 (0)151 / 23456789',
      '+49 (0)151 23456789',
      '0049 151 23456789',
      '49151 23456789',
    ],
  ],
  ['86', '13800138000', ['138 0013 8000', '138-0013-8000', '+86 138 0013 8000', '86 13800138000']],
  ['62', '81234567890', ['0812-3456-7890', '812 3456 7890', '+62 812-3456-7890', '0062 812 3456 7890']],
  ['39', '0612345678', ['06 1234 5678', '+39 06 1234 5678']],
  ['1868', '6281234', ['628-1234', '(868) 628-1234', '1 868 628 1234']],
])('numbers with the calling code +%s are parsed to %s', (code, number, ways) => {
  for (const written of ways) expect(parsePhone({ code, number: written }), written).toMatchObject({ code, number })
  for (const written of ways.filter(way => /^(\+|00)/.test(way)))
    expect(parsePhone({ code: '33', number: written }), written).toMatchObject({ code, number })
})

test.each([
  '+60 3-2161 8888 / 8889',
  '03-2161 8888/9',
  '03-2161 8888 ext. 12',
  '03-2161 8888، 03-2161 8889',
  '012-345 6789 - 012-345 6780',
])('the digits of %j are not joined to one number', number =>
  expect(parsePhone({ code: '60', number }).number).toBe(number),
)

test('incomplete numbers are returned unchanged, with or without a calling code', () => {
  for (const [code, number] of [
    ['60', '+9'],
    ['60', '012'],
    ['', '0123456789'],
    ['', ''],
  ] as const)
    expect(parsePhone({ code, number })).toMatchObject({ code, number })
})

test.each([
  ['+221 77 123 45 67', ['221 771234567']],
  ['012-345 6789', ['60 0123456789', '60 123456789']],
  ['+7 912 345 67 89', ['7 9123456789', '7 89123456789']],
  ['+1 868 628 1234', ['1 8686281234', '1868 6281234']],
  ['628 1234', ['1868 6281234', '1 8686281234'], '1868'],
  // the Dominican Republic has several area codes, but only one of them is in the country list
  ['829 555 1234', ['1 8295551234', '1829 5551234'], '1809'],
  [' amina@tesmira.example ', ['60 amina@tesmira.example']],
])('the server may have stored the account %j as %j', (account, known, phoneCode = '60') => {
  const { spellings } = parseAccount({ account, phoneCode })
  expect(spellings.map(({ phoneCode, account }) => `${phoneCode} ${account}`)).toEqual(known)
})
