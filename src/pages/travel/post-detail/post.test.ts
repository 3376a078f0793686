import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useAppStore } from '@/store/app'
import { useEvent } from '@/utils/screen/events'
import { postedAgo, usePost } from './post'

vi.mock('@/api/posts', () => ({
  fetchPostDetail: async () => ({ data: { id: 1, likeCount: 0, commentCount: 0, viewCount: 7, isLiked: true, media: [] } }),
  likePost: async () => ({ data: {} }),
}))

const SECOND = 1000
const DAY = 86_400 * SECOND

test.each([
  [-60 * SECOND, 'Just now'],
  [59 * SECOND, 'Just now'],
  [60 * SECOND, '1 minute ago'],
  [DAY - 1, '23 hours ago'],
  [7 * DAY - 1, '6 days ago'],
  [7 * DAY, '2027-06-08'],
])('what was written %i ms ago says "%s"', (age, shown) => {
  vi.useFakeTimers({ now: new Date(2027, 5, 15, 12) })
  expect(postedAgo(Date.now() - age)).toBe(shown)
  vi.useRealTimers()
})
test('a post that does not say when it was written stands without a time', () => expect(postedAgo()).toBe(''))

test('whoever shows the post elsewhere hears of each change, and how it stood in the end', async () => {
  setActivePinia(createPinia())
  useAppStore().LOGIN({ token: 'signed in' })
  const heard: unknown[] = []
  effectScope().run(() => useEvent('travel-post-updated', ({ isLiked, likeCount, commentCount }) => heard.push([isLiked, likeCount, commentCount])))
  const screen = effectScope()
  const post = screen.run(() => usePost('1'))!
  await vi.waitFor(() => expect(post.loaded.data).toBeDefined())
  // the post is liked although its like count is 0
  await post.toggleLike()
  post.countComment(1)
  post.countComment(-1)
  screen.stop()
  expect(heard).toEqual([
    [false, 0, 0],
    [false, 0, 1],
    [false, 0, 0],
    [false, 0, 0],
  ])
})
