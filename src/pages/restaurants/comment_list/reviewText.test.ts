import { expect, test } from 'vitest'
import { getLanguageName, getReviewerAvatar, getReviewText, type ReviewTextVersion } from './reviewText'

const comment = { source: 'Très bon', target: 'Very good' }

test.each([
  [
    'it is written in the user’s language',
    { comment, language: 'fr', targetLang: 'en' },
    'fr-FR',
    undefined,
    { text: 'Très bon' },
  ],
  [
    'it is translated into the user’s language',
    { comment, language: 'fr', targetLang: 'en' },
    'en',
    undefined,
    { text: 'Very good', isTranslated: true, canShowOriginal: true },
  ],
  [
    'it is translated into another language',
    { comment, language: 'fr', targetLang: 'en' },
    'ar',
    undefined,
    { text: 'Very good', isTranslated: true, canTranslate: true },
  ],
  [
    'the translation is empty',
    { comment: { source: 'Très bon' }, language: 'fr', targetLang: 'en' },
    'en',
    undefined,
    { text: 'Très bon', canShowOriginal: true },
  ],
  [
    'the user has selected the original',
    { comment, language: 'fr', targetLang: 'en' },
    'en',
    'original',
    { text: 'Très bon', canTranslate: true },
  ],
  [
    'the user has selected the translation',
    { comment, language: 'fr', targetLang: 'en' },
    'en',
    'translation',
    { text: 'Very good', isTranslated: true, canShowOriginal: true },
  ],
] as const)('the text and buttons of a review if %s', (_, review, userLanguage, selectedVersion, displayed) => {
  expect(getReviewText(review, userLanguage, selectedVersion as ReviewTextVersion | undefined)).toEqual(displayed)
})

test('`getLanguageName` returns the name for a language code', () => {
  expect(['zh-CN', ' AR ', 'en-US', 'fr', 'tr-TR', 'id', undefined, '?'].map(getLanguageName)).toEqual([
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

test('reviewers without a picture get an avatar with their initial and a colour', () => {
  expect(getReviewerAvatar('abc')).toEqual({ initial: 'A', bgColor: 'hsl(234, 94%, 54%)' })
  expect(getReviewerAvatar('张三').initial).toBe('三')
  expect(getReviewerAvatar('  bob').initial).toBe('B')
  expect(getReviewerAvatar('')).toEqual({ initial: '', bgColor: '#007AFF' })
})
