import { expect, test } from 'vitest'
import { getInitialValues, toRequest, validateForm, type IdCardUploads } from './form'

const noPhoto = { pictures: [], urls: [] }
const uploads = { idCardFront: noPhoto, idCardBack: noPhoto, idCardHandheld: noPhoto } as unknown as IdCardUploads

test.each([
  ['(555) 123-4567', '5551234567'],
  ['\u202A+44 (0)20 7946\u20110958\u202C', '+442079460958'],
  ['+60 3-2161 8888 / 8889', undefined],
  ['03-2161 8888, 8889', undefined],
  ['030 / 123 45 67', '0301234567'],
  ['call me', undefined],
])('the phone number %j is sent as %j', (typed, sent) => {
  const form = { ...getInitialValues(), phone: typed }
  expect(!validateForm(form, uploads).phone && toRequest(form, uploads).phone).toBe(sent ?? false)
})
