import { expect, test } from 'vitest'
import { languageName, reviewerAvatar, reviewText, type Reading } from './reviewText'

const comment = { source: 'Très bon', target: 'Very good' }

test.each([
  ['written in the reader’s language', { comment, language: 'fr', targetLang: 'en' }, 'fr-FR', undefined, { text: 'Très bon' }],
  ['translated into it', { comment, language: 'fr', targetLang: 'en' }, 'en', undefined, { text: 'Very good', translateFrom: true, showOriginal: true }],
  ['translated into another one', { comment, language: 'fr', targetLang: 'en' }, 'ar', undefined, { text: 'Very good', translateFrom: true, translateTo: true }],
  ['a translation that is empty', { comment: { source: 'Très bon' }, language: 'fr', targetLang: 'en' }, 'en', undefined, { text: 'Très bon', showOriginal: true }],
  ['back to the original', { comment, language: 'fr', targetLang: 'en' }, 'en', 'original', { text: 'Très bon', translateTo: true }],
  ['and to the translation', { comment, language: 'fr', targetLang: 'en' }, 'en', 'translation', { text: 'Very good', translateFrom: true, showOriginal: true }],
] as const)('%s', (_, review, reader, reading, shown) => {
  expect(reviewText(review, reader, reading as Reading | undefined)).toEqual(shown)
})

test('languages are called by their names', () => {
  expect(['zh-CN', ' AR ', 'en-US', 'fr', 'tr-TR', 'id', undefined, '?'].map(languageName)).toEqual([
    'Chinese',
    'Arabic',
    'English',
    'French',
    'Turkish',
    'Indonesian',
    'Unknown',
    '?',
  ])
})

test('reviewers without a picture get a letter on their colour', () => {
  expect(reviewerAvatar('abc')).toEqual({ initial: 'A', bgColor: 'hsl(234, 94%, 54%)' })
  expect(reviewerAvatar('张三').initial).toBe('三')
  expect(reviewerAvatar('  bob').initial).toBe('B')
  expect(reviewerAvatar('')).toEqual({ initial: '', bgColor: '#007AFF' })
})
