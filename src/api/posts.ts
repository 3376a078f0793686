import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { requireSuccess, responseSchema } from '@/utils/server/aiHttpRequest'
import { aiTravel } from '@/utils/server/backend'
import {
  nonBlankText,
  flag,
  id,
  list,
  milliseconds,
  number,
  record,
  text,
  type Id,
  type Schema,
} from '@/utils/server/read'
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

/** A post in the travel community. */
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

const serverMediaSchema = record(
  {},
  {
    type: text,
    mediaType: text,
    cdnUrl: nonBlankText,
    url: nonBlankText,
    thumbnailUrl: nonBlankText,
    objectUrl: nonBlankText,
    duration: number,
    width: number,
    height: number,
  },
)

const toCdnUrl = (address = '') => (isObjectStoreUrl(address) ? buildCdnUrl(address) : address)

/** Reads the pictures and videos of a post. @public */
export const normalizeMedia: Schema<PostMedia[]> = value =>
  (Array.isArray(value) ? value : []).flatMap((entry, index): PostMedia[] => {
    const {
      type,
      mediaType,
      cdnUrl,
      url,
      thumbnailUrl,
      objectUrl,
      duration = 0,
      width = 0,
      height = 0,
    } = serverMediaSchema(entry) ?? {}
    const address = toCdnUrl(cdnUrl ?? url ?? thumbnailUrl ?? objectUrl)
    const isVideo = (type || mediaType)?.toUpperCase() === 'VIDEO'
    return address
      ? [
          {
            index,
            type: isVideo ? 'VIDEO' : 'IMAGE',
            url: address,
            thumbnailUrl: toCdnUrl(thumbnailUrl ?? cdnUrl ?? url),
            duration,
            width,
            height,
          },
        ]
      : []
  })

/** Reads the URL of a profile picture. Some are paths on the author's phone, which are ignored. */
export const avatarUrlSchema: Schema<string> = value => {
  const address = nonBlankText(value)
  return address && !/(wxfile|file):\/\/|usr\//i.test(address) && /^(https?:\/\/|\/)|static\//.test(address)
    ? address
    : undefined
}

const serverAuthorSchema = record(
  {},
  {
    id,
    userId: id,
    nickname: nonBlankText,
    displayName: nonBlankText,
    username: nonBlankText,
    name: nonBlankText,
    avatar: avatarUrlSchema,
    avatarUrl: avatarUrlSchema,
  },
)

const serverPostSchema = record(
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
    author: serverAuthorSchema,
    authorId: id,
    createdAt: milliseconds,
    createTime: milliseconds,
  },
)

/** Reads a post. The service has several names for the same field. */
export const enrichPost: Schema<TravelPost> = value => {
  const post = serverPostSchema(value)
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

interface PostPage {
  list: TravelPost[]
  hasMore: boolean
}

/** Reads a page or a plain list of posts. Only a page can tell that there are more. */
const postPageSchema: Schema<PostPage> = value => {
  const page = record({}, { content: list(enrichPost), last: flag })(value)
  return { list: page ? (page.content ?? []) : list(enrichPost)(value), hasMore: page?.last === false }
}

/** Returns a page of travel posts. Not used by the app. @public */
export const fetchPosts = ({ page = 0, size = 10, type = 'personalized' } = {}, signal?: AbortSignal) =>
  requireSuccess(
    aiTravel.get(endpoints.postList, { page, size, type }, { schema: responseSchema(postPageSchema), signal }),
  )

/**
 * Reads a response with one post, which may lack the envelope or be a list. If there is a post, `success` and `message`
 * are ignored.
 */
export function normalizePostDetail(body: unknown) {
  const response = responseSchema(enrichPost)(body)
  const data = response?.data ?? enrichPost(Array.isArray(body) ? body[0] : body)
  return data ? { success: true, data } : response
}

export const fetchPostDetail = (postId: Id, signal?: AbortSignal) =>
  requireSuccess(
    aiTravel.get(aiTravel.path(endpoints.postDetail, { id: postId }), {}, { schema: normalizePostDetail, signal }),
    t('postDetail.loadFailed'),
  )

/**
 * Likes a post, or removes the like. The server only toggles it, and returns the new state.
 * @param shouldLike the expected new state. If the response is lost, the post shows whether it was reached.
 */
export const likePost = (postId: Id, shouldLike: boolean) =>
  requireSuccess(
    aiTravel.post(
      aiTravel.path(endpoints.postLike, { id: postId }),
      {},
      {
        schema: responseSchema(record({}, { liked: flag, likeCount: number })),
        retryKey: shouldLike,
        onLostResponse: () => async () => {
          const { isLiked, likeCount } = (await fetchPostDetail(postId)).data
          return isLiked === shouldLike && { success: true, data: { liked: shouldLike, likeCount } }
        },
      },
    ),
    t('postDetail.operationFailed'),
  )

/** Publishes a travel post. Not used by the app. @public */
export const createPost = (body: object) => aiTravel.post(endpoints.postCreate, body, { onLostResponse: 'unknown' })
