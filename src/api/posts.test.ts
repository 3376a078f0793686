import { expect, test, vi } from 'vitest'
import { buildCdnUrl } from '@/utils/text/cdn'
import { createComment, fetchComments } from './comments'
import { enrichPost, normalizePostDetail } from './posts'

vi.mock('@/config/app', async actual => {
  const { config } = await actual<typeof import('@/config/app')>()
  return { config: { ...config, TRAVEL_CDN: 'https://cdn.example', TRAVEL_STORE_CN: 'store.example.com.cn' } }
})

test.each([
  ['', ''],
  ['https://cdn.example/a.jpg?x=1', 'https://cdn.example/a.jpg?x=1'],
  ['/photos/a.jpg?x=1#top', 'https://cdn.example/photos/a.jpg'],
  ['https://elsewhere.example/a.jpg', 'https://elsewhere.example/a.jpg'],
  [
    'https://b.s3.east.store.com/x/dev/uploads/2024/a.jpg?signature=secret',
    'https://cdn.example/dev/uploads/2024/a.jpg',
  ],
  ['https://b.s3.east.store.com/img/b.png?v=2', 'https://cdn.example/img/b.png?v=2'],
  ['https://b.store.example.com.cn/img/c.png?signature=secret', 'https://cdn.example/img/c.png'],
  ['https://b.s3.east?signature=secret', 'https://b.s3.east?signature=secret'],
])('the picture URL %j becomes %j, and no signature is logged', (pictureUrl, expectedUrl) => {
  const logs = (['log', 'warn'] as const).map(method => vi.spyOn(console, method).mockImplementation(() => {}))
  expect(buildCdnUrl(pictureUrl)).toBe(expectedUrl)
  // a signature grants access to the store, so it must not be logged
  expect(logs.flatMap(({ mock }) => mock.calls).join()).not.toContain('secret')
})

test('a post is read from all field names that the service uses', () => {
  expect(
    enrichPost({
      id: 5,
      likeCount: null,
      likes: 5,
      commentCount: 0,
      commentsCount: 3,
      liked: 1,
      author: {
        id: '',
        userId: 9,
        nickname: '',
        username: 'sara',
        avatar: 'file:///usr/me.jpg',
        avatarUrl: '/static/me.png',
      },
      mediaList: [{}, { url: '' }, { mediaType: 'video', url: 'https://b.s3.east.store.com/a.mp4' }],
      createTime: 1_700_000_000,
    }),
  ).toEqual({
    id: 5,
    title: '',
    content: '',
    likeCount: 5,
    commentCount: 0,
    viewCount: 0,
    isLiked: true,
    author: { id: 9, nickname: 'sara', avatar: '/static/me.png' },
    media: [
      {
        index: 2,
        type: 'VIDEO',
        url: 'https://cdn.example/a.mp4',
        thumbnailUrl: 'https://cdn.example/a.mp4',
        duration: 0,
        width: 0,
        height: 0,
      },
    ],
    createdAt: 1_700_000_000_000,
  })
  expect(enrichPost({ id: 1, media: [], mediaList: [{ url: '/a.jpg' }] })).toMatchObject({
    media: [],
    author: { nickname: 'Traveler' },
  })
  expect([null, [], { title: 'No id' }].map(enrichPost)).toEqual([undefined, undefined, undefined])
})

test('a post is read from every response format, and a refused request keeps its message', () => {
  const post = { id: 5, title: 'Tea' }
  for (const response of [{ success: true, data: post }, { success: false, data: post }, { data: post }, post, [post]])
    expect(normalizePostDetail(response)).toMatchObject({ success: true, data: post })
  expect(normalizePostDetail({ success: false, message: 'Gone', data: null })).toEqual({
    success: false,
    message: 'Gone',
  })
})

test('comments are not loaded without a post id, and blank comments are not sent', async () => {
  await expect(fetchComments('')).rejects.toThrow('postId is required to fetch comments')
  await expect(createComment({ postId: 1, content: ' \n ' })).rejects.toThrow('content is required to create comment')
})
