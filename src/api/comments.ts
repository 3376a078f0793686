import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { requireSuccess, responseSchema } from '@/utils/server/aiHttpRequest'
import { aiTravel } from '@/utils/server/backend'
import { getServerTime } from '@/utils/server/clock'
import {
  nonBlankText,
  flag,
  id,
  list,
  milliseconds,
  withDefault,
  record,
  text,
  type Id,
  type Schema,
} from '@/utils/server/read'
import { findNewRow } from '@/utils/server/findNewRow'
import { avatarUrlSchema } from './posts'

export interface PostComment {
  id: Id
  /** The comment to which this one replies. */
  parentId?: Id
  content: string
  author: { name: string; avatar?: string }
  createdAt: number
}

const serverCommentSchema = record(
  { id, content: withDefault(text, '') },
  {
    parentId: id,
    author: record({}, { displayName: nonBlankText, username: nonBlankText, avatarUrl: avatarUrlSchema }),
    createdAt: milliseconds,
    createTime: milliseconds,
  },
)

const commentSchema: Schema<PostComment> = value => {
  const serverComment = serverCommentSchema(value)
  if (!serverComment) return undefined
  const { author = {} } = serverComment
  return {
    id: serverComment.id,
    parentId: serverComment.parentId || undefined,
    content: serverComment.content,
    author: { name: author.displayName ?? author.username ?? t('postDetail.traveler'), avatar: author.avatarUrl },
    createdAt: serverComment.createdAt ?? serverComment.createTime ?? getServerTime(),
  }
}

/** A missing page is treated as empty. */
const commentPageSchema = withDefault(record({ content: list(commentSchema) }, { last: flag }), { content: [] })

/** Returns a page of the comments on a travel post. Page numbers start at 0. */
export async function fetchComments(postId: Id, { page: pageNumber = 0, size = 10 } = {}, signal?: AbortSignal) {
  if (!postId) throw new Error('postId is required to fetch comments')
  return requireSuccess(
    aiTravel.get(
      aiTravel.path(endpoints.commentsByPost, { postId }),
      { page: pageNumber, size },
      { schema: responseSchema(commentPageSchema), signal },
    ),
    t('postDetail.commentsLoadFailed'),
  )
}

interface NewComment {
  postId: Id
  content: string
  /** The comment to which this one replies. */
  parentId?: Id
}

/** For a lost response: looks for the new comment on the first page. */
const findNewComment = ({ postId, content, parentId }: NewComment) =>
  findNewRow(
    async () => (await fetchComments(postId, { size: 50 })).data.content,
    comment => comment.content === content && String(comment.parentId ?? '') === String(parentId ?? ''),
    ({ id }) => ({ success: true, data: { id } }),
  )

/** Adds a comment to a travel post, or a reply to a comment. Returns the id of the new comment. */
export async function createComment({ postId, content, parentId }: NewComment) {
  if (!postId) throw new Error('postId is required to create comment')
  if (!content.trim()) throw new Error('content is required to create comment')
  const body = { postId, content: content.trim(), ...(parentId && { parentId }) }
  return requireSuccess(
    aiTravel.post(endpoints.commentCreate, body, {
      schema: responseSchema(record({ id })),
      onLostResponse: findNewComment(body),
    }),
    t('postDetail.commentFailed'),
  )
}

/** Deletes a comment on a travel post. Not used by the app. @public */
export async function deleteComment(commentId: Id) {
  if (!commentId) throw new Error('commentId is required to delete comment')
  return aiTravel.delete(aiTravel.path(endpoints.commentDelete, { id: commentId }), undefined, {
    onLostResponse: 'repeatable',
  })
}
