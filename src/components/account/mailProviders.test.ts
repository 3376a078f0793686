import { expect, test } from 'vitest'
import { suggestProviders, suggestProvidersForRegistration, type MailProvider } from './mailProviders'

const domains = (providers: readonly MailProvider[]) => providers.map(({ value }) => value.slice(1)).join(' ')

test.each([
  ['amina', ''],
  ['amina@', 'gmail.com outlook.com yahoo.com hotmail.com icloud.com'],
  ['amina@y', 'yahoo.com yandex.ru'],
  ['amina@gmial', 'gmail.com'],
  ['amina@1633', '163.com 126.com 139.com'],
  ['a@b@hotmial.co', 'hotmail.com'],
  ['amina@gmail.com', ''],
  ['ali@halalfoods.my', ''],
  ['ali@mail.com', ''],
  ['ali@gmail.co', 'gmail.com'],
  ['ali@gmial.com', 'gmail.com'],
])('the providers suggested for the address %s are "%s"', (address, expected) => {
  expect(domains(suggestProviders(address))).toBe(expected)
})

test.each([
  ['ab@', ''],
  ['amin', 'gmail.com outlook.com yahoo.com hotmail.com qq.com'],
  ['amina@', 'gmail.com outlook.com yahoo.com hotmail.com qq.com'],
  ['amina@G', 'gmail.com'],
  ['@gmai', ''],
  ['a@b@gmail', ''],
  ['amina@gmail.com', ''],
  ['ali@mail.com', ''],
])('the providers suggested for %s on the registration screen are "%s"', (account, expected) => {
  expect(domains(suggestProvidersForRegistration(account))).toBe(expected)
})
