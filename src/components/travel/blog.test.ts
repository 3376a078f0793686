import { expect, test } from 'vitest'
import { config } from '@/config/app'
import { toBlog } from './blog'

const blog = (fields: object) => toBlog({ contentId: 1, tags: [], attributes: [], ...fields })
const site = config.WEB_SITE

test.each([
  ['', '/static/images/blog-default.jpg', ''],
  ['https://elsewhere.example/a', 'https://elsewhere.example/a', 'https://elsewhere.example/a'],
  ['iurl://covers/a.jpg', `${site}/covers/a.jpg`, `${site}/iurl://covers/a.jpg`],
  ['/guide/a', '/guide/a', `${site}/guide/a`],
  ['guide/a', 'guide/a', `${site}/guide/a`],
])('the address "%s" becomes the cover %s and the link %s', (address, cover, link) => {
  expect(blog({ logo: address, link: address })).toMatchObject({ cover, link })
})

test('long summaries are truncated, but never within a character', () => {
  const full = 'a'.repeat(120)
  expect(blog({ summary: full })).toMatchObject({ shortSummary: full, isTruncated: false })
  expect(blog({ summary: `<p>${full}b</p>` })).toMatchObject({ shortSummary: `${full}…`, isTruncated: true })
  expect(blog({ summary: `${'a'.repeat(119)}🕌!` }).shortSummary).toBe(`${'a'.repeat(119)}…`)
})

test('missing fields are empty, and an unknown content type counts as an article', () => {
  expect(blog({})).toMatchObject({ title: '', summary: '', day: '', isVideo: false, isHot: false, isOriginal: false })
  expect(blog({ contentType: 'podcast', original: 'N' })).toMatchObject({ isVideo: false, isOriginal: false })
  expect(blog({ contentType: 'video', original: 'Y', attributes: ['new', 'hot'] })).toMatchObject({
    isVideo: true,
    isOriginal: true,
    isHot: true,
  })
  expect(blog({ createTime: '2027-01-31 09:05' }).day).toBe('2027-01-31')
  expect(blog({ publishTime: 'soon', createTime: '2027-01-31 09:05' }).day).toBe('')
})
