import { expect, test } from 'vitest'
import { optimizeWechatShareData, addShareDefaults } from './shareData'

const empty = { title: '', content: '', url: '', image: '', type: 'link' }

test('empty fields are replaced with the default text and link', () => {
  expect(addShareDefaults({ ...empty, title: 'Join me', code: 'AB12' })).toEqual({
    ...empty,
    title: 'Join me',
    content: 'Find halal products and check ingredients with a quick scan',
    url: 'https://www.tesmira.example/en/share',
    code: 'AB12',
  })
})

test('data for WeChat has short texts, an absolute URL and a picture', () => {
  const validData = {
    ...empty,
    title: 'x'.repeat(30),
    content: 'y'.repeat(100),
    url: 'http://a.example',
    image: '/a.png',
  }
  expect(optimizeWechatShareData(validData)).toEqual(validData)
  expect(
    optimizeWechatShareData({ ...empty, title: `${'x'.repeat(26)}🌙abcd`, content: 'y'.repeat(101), url: 'a.example' }),
  ).toEqual({
    title: `${'x'.repeat(26)}...`,
    content: `${'y'.repeat(97)}...`,
    url: 'https://a.example',
    image: '/static/share/wechat-share-thumb.png',
    type: 'link',
  })
})
