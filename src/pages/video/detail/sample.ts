import { config } from '@/config/app'

const PICTURE_FOLDER = '/static/images/video'

export const createSampleVideo = () => ({
  id: 1,
  url: config.SAMPLE_VIDEO,
  cover: `${PICTURE_FOLDER}/cover.jpg`,
  title: 'Two continents, one ferry',
  author: 'amina.travels',
  musicCover: `${PICTURE_FOLDER}/music.jpg`,
  likeCount: 6700,
  commentCount: 147,
  collectCount: 1204,
  shareCount: 98,
  isLiked: false,
  isCollected: false,
})

export interface VideoComment {
  id: number
  avatar: string
  username: string
  content: string
  /** For example "2 hours ago". */
  time: string
  likeCount: number
  isLiked: boolean
}

export const createSampleComments = (): VideoComment[] => [
  {
    id: 1,
    avatar: `${PICTURE_FOLDER}/layla.jpg`,
    username: 'Layla',
    content: 'Sit on the left side going over, the sun sets right behind the mosque.',
    time: '2 hours ago',
    likeCount: 32,
    isLiked: false,
  },
  {
    id: 2,
    avatar: `${PICTURE_FOLDER}/yusuf.jpg`,
    username: 'Yusuf',
    content: 'Tea on deck is part of the ticket. Well, it should be.',
    time: '5 hours ago',
    likeCount: 11,
    isLiked: false,
  },
]

/** Creates a comment by the user of the app. */
export const createOwnComment = (content: string): VideoComment => ({
  id: Date.now(),
  avatar: `${PICTURE_FOLDER}/you.jpg`,
  username: 'You',
  content,
  time: 'Just now',
  likeCount: 0,
  isLiked: false,
})

/** Toggles a reaction of the user, such as `isLiked`, and updates its count, such as `likeCount`. */
export function toggleReaction<F extends string, C extends string>(
  record: Record<F, boolean> & Record<C, number>,
  flag: F,
  count: C,
) {
  const isSet = !record[flag]
  Object.assign(record, { [flag]: isSet, [count]: record[count] + (isSet ? 1 : -1) })
}
