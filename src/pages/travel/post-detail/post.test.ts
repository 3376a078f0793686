import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useAppStore } from '@/store/app'
import { useEvent } from '@/utils/screen/events'
import { formatPostTime, usePost } from './post'

vi.mock('@/api/posts', () => ({
  fetchPostDetail: async () => ({
    data: { id: 1, likeCount: 0, commentCount: 0, viewCount: 7, isLiked: true, media: [] },
  }),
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
])('a post written %i ms ago shows "%s"', (age, expectedText) => {
  vi.useFakeTimers({ now: new Date(2027, 5, 15, 12) })
  expect(formatPostTime(Date.now() - age)).toBe(expectedText)
  vi.useRealTimers()
})
test('the time of a post without a creation time is empty', () => expect(formatPostTime()).toBe(''))

test('emits an event for each change of the post, and one with the final values when the page closes', async () => {
  setActivePinia(createPinia())
  useAppStore().LOGIN({ token: 'signed in' })
  const receivedEvents: unknown[] = []
  effectScope().run(() =>
    useEvent('travel-post-updated', ({ isLiked, likeCount, commentCount }) =>
      receivedEvents.push([isLiked, likeCount, commentCount]),
    ),
  )
  const pageScope = effectScope()
  const post = pageScope.run(() => usePost('1'))!
  await vi.waitFor(() => expect(post.loadedPost.data).toBeDefined())
  // the post is liked although its like count is 0
  await post.toggleLike()
  post.changeCommentCount(1)
  post.changeCommentCount(-1)
  pageScope.stop()
  expect(receivedEvents).toEqual([
    [false, 0, 0],
    [false, 0, 1],
    [false, 0, 0],
    [false, 0, 0],
  ])
})
