import { expect, test } from 'vitest'
import { optimizeWechatShareData, addShareDefaults } from './shareData'

const empty = { title: '', content: '', url: '', image: '', type: 'link' }

test('what a screen leaves empty gets the app’s own words and link', () => {
  expect(addShareDefaults({ ...empty, title: 'Join me', code: 'AB12' })).toEqual({
    ...empty,
    title: 'Join me',
    content: 'Find halal products and check ingredients with a quick scan',
    url: 'https://www.tesmira.example/en/share',
    code: 'AB12',
  })
})

test('WeChat gets short texts, a whole address and a picture', () => {
  const limits = { ...empty, title: 'x'.repeat(30), content: 'y'.repeat(100), url: 'http://a.example', image: '/a.png' }
  expect(optimizeWechatShareData(limits)).toEqual(limits)
  expect(optimizeWechatShareData({ ...empty, title: `${'x'.repeat(26)}🌙abcd`, content: 'y'.repeat(101), url: 'a.example' })).toEqual({
    title: `${'x'.repeat(26)}...`,
    content: `${'y'.repeat(97)}...`,
    url: 'https://a.example',
    image: '/static/share/wechat-share-thumb.png',
    type: 'link',
  })
})
