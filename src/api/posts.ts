import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { agreed, reply } from '@/utils/server/aiHttpRequest'
import { aiTravel } from '@/utils/server/backend'
import { filled, flag, id, list, milliseconds, number, record, text, type Id, type Reader } from '@/utils/server/read'
import { buildCdnUrl, isObjectStoreUrl } from '@/utils/text/cdn'

/** One picture or video of a post. */
export interface PostMedia {
  /** Position in the server's list. */
  index: number
  type: 'IMAGE' | 'VIDEO'
  url: string
  thumbnailUrl: string
  duration: number
  width: number
  height: number
}

export interface TravelPost {
  id: Id
  title: string
  content: string
  media: PostMedia[]
  likeCount: number
  commentCount: number
  viewCount: number
  isLiked: boolean
  author: { id?: Id; nickname: string; avatar?: string }
  createdAt?: number
}

const serverMedia = record(
  {},
  { type: text, mediaType: text, cdnUrl: filled, url: filled, thumbnailUrl: filled, objectUrl: filled, duration: number, width: number, height: number },
)

const delivered = (address = '') => (isObjectStoreUrl(address) ? buildCdnUrl(address) : address)

/** @public */
export const normalizeMedia: Reader<PostMedia[]> = value =>
  (Array.isArray(value) ? value : []).flatMap((entry, index): PostMedia[] => {
    const { type, mediaType, cdnUrl, url, thumbnailUrl, objectUrl, duration = 0, width = 0, height = 0 } = serverMedia(entry) ?? {}
    const address = delivered(cdnUrl ?? url ?? thumbnailUrl ?? objectUrl)
    const isVideo = (type || mediaType)?.toUpperCase() === 'VIDEO'
    return address ? [{ index, type: isVideo ? 'VIDEO' : 'IMAGE', url: address, thumbnailUrl: delivered(thumbnailUrl ?? cdnUrl ?? url), duration, width, height }] : []
  })

/** Ignores paths of local files on the author's phone. */
export const avatar: Reader<string> = value => {
  const address = filled(value)
  return address && !/(wxfile|file):\/\/|usr\//i.test(address) && /^(https?:\/\/|\/)|static\//.test(address) ? address : undefined
}

const serverAuthor = record({}, { id, userId: id, nickname: filled, displayName: filled, username: filled, name: filled, avatar, avatarUrl: avatar })

const serverPost = record(
  { id },
  {
    title: text,
    content: text,
    media: normalizeMedia,
    mediaList: normalizeMedia,
    likeCount: number,
    likes: number,
    commentCount: number,
    commentsCount: number,
    viewCount: number,
    views: number,
    isLiked: flag,
    liked: flag,
    author: serverAuthor,
    authorId: id,
    createdAt: milliseconds,
    createTime: milliseconds,
  },
)

/** Converts a post for the screens; the service uses several names for the same field. */
export const enrichPost: Reader<TravelPost> = value => {
  const post = serverPost(value)
  if (!post) return undefined
  const { author = {} } = post
  return {
    id: post.id,
    title: post.title ?? '',
    content: post.content ?? '',
    media: (Array.isArray((value as { media?: unknown }).media) ? post.media : post.mediaList) ?? [],
    likeCount: post.likeCount ?? post.likes ?? 0,
    commentCount: post.commentCount ?? post.commentsCount ?? 0,
    viewCount: post.viewCount ?? post.views ?? 0,
    isLiked: post.isLiked ?? post.liked ?? false,
    author: {
      id: author.id ?? author.userId ?? post.authorId,
      nickname: author.nickname ?? author.displayName ?? author.username ?? author.name ?? t('postDetail.traveler'),
      avatar: author.avatar ?? author.avatarUrl,
    },
    createdAt: post.createdAt ?? post.createTime,
  }
}

interface Feed {
  list: TravelPost[]
  hasMore: boolean
}

/** Accepts a page or a plain list of posts. Only a page can indicate that there are more. */
const feed: Reader<Feed> = value => {
  const page = record({}, { content: list(enrichPost), last: flag })(value)
  return { list: page ? (page.content ?? []) : list(enrichPost)(value), hasMore: page?.last === false }
}

/** @public */
export const fetchPosts = ({ page = 0, size = 10, type = 'personalized' } = {}, signal?: AbortSignal) =>
  agreed(aiTravel.get(endpoints.postList, { page, size, type }, { read: reply(feed), signal }))

/** The post may come without an envelope or in a list. If there is a post, `success` and `message` are ignored. */
export function normalizePostDetail(answer: unknown) {
  const framed = reply(enrichPost)(answer)
  const data = framed?.data ?? enrichPost(Array.isArray(answer) ? answer[0] : answer)
  return data ? { success: true, data } : framed
}

export const fetchPostDetail = (postId: Id, signal?: AbortSignal) =>
  agreed(aiTravel.get(aiTravel.path(endpoints.postDetail, { id: postId }), {}, { read: normalizePostDetail, signal }), t('postDetail.loadFailed'))

/**
 * Toggles the user's like and returns the new state.
 * @param wanted the expected new state, with which the post is compared if the response is lost
 */
export const likePost = (postId: Id, wanted: boolean) =>
  agreed(
    aiTravel.post(
      aiTravel.path(endpoints.postLike, { id: postId }),
      {},
      {
        read: reply(record({}, { liked: flag, likeCount: number })),
        retryKey: wanted,
        onLostResponse: () => async () => {
          const { isLiked, likeCount } = (await fetchPostDetail(postId)).data
          return isLiked === wanted && { success: true, data: { liked: wanted, likeCount } }
        },
      },
    ),
    t('postDetail.operationFailed'),
  )

/** @public */
export const createPost = (body: object) => aiTravel.post(endpoints.postCreate, body, { onLostResponse: 'unknown' })
