import { config } from '@/config/app'

const pictures = '/static/images/video'

export const sampleVideo = () => ({
  id: 1,
  url: config.SAMPLE_VIDEO,
  cover: `${pictures}/cover.jpg`,
  title: 'Two continents, one ferry',
  author: 'amina.travels',
  musicCover: `${pictures}/music.jpg`,
  likeCount: 6700,
  commentCount: 147,
  collectCount: 1204,
  shareCount: 98,
  isLiked: false,
  isCollected: false,
})

export interface Comment {
  id: number
  avatar: string
  username: string
  content: string
  /** "2 hours ago" */
  time: string
  likeCount: number
  isLiked: boolean
}

export const sampleComments = (): Comment[] => [
  {
    id: 1,
    avatar: `${pictures}/layla.jpg`,
    username: 'Layla',
    content: 'Sit on the left side going over, the sun sets right behind the mosque.',
    time: '2 hours ago',
    likeCount: 32,
    isLiked: false,
  },
  {
    id: 2,
    avatar: `${pictures}/yusuf.jpg`,
    username: 'Yusuf',
    content: 'Tea on deck is part of the ticket. Well, it should be.',
    time: '5 hours ago',
    likeCount: 11,
    isLiked: false,
  },
]

export const ownComment = (content: string): Comment => ({
  id: Date.now(),
  avatar: `${pictures}/you.jpg`,
  username: 'You',
  content,
  time: 'Just now',
  likeCount: 0,
  isLiked: false,
})

/** Marks a record, or takes the mark back; its count goes along. */
export function flip<M extends string, C extends string>(record: Record<M, boolean> & Record<C, number>, mark: M, count: C) {
  const marked = !record[mark]
  Object.assign(record, { [mark]: marked, [count]: record[count] + (marked ? 1 : -1) })
}
