import { t } from '@/locale/translator'
import { agreed, aiHttpRequest, reply } from '@/utils/server/aiHttpRequest'
import { filled, flag, id, list, milliseconds, or, record, text, type Id, type Read } from '@/utils/server/read'

const { endpoints, buildEndpoint } = aiHttpRequest.config

/** `parentId` is the comment that this one replies to. */
const comment = record(
  { id, content: or(text, '') },
  { postId: id, parentId: id, author: record({}, { id, displayName: filled, username: filled, avatarUrl: filled }), createdAt: milliseconds, createTime: milliseconds },
)
export type ServerComment = Read<typeof comment>

/** The service counts pages from 0. */
export async function fetchComments(postId: Id, { page = 0, size = 10 } = {}, signal?: AbortSignal) {
  if (!postId) throw new Error('postId is required to fetch comments')
  return agreed(
    aiHttpRequest.get(buildEndpoint(endpoints.commentsByPost, { postId }), { page, size }, { read: reply(record({ content: list(comment) }, { last: flag })), signal }),
    t('postDetail.commentsLoadFailed'),
  )
}

export async function createComment({ postId, content, parentId }: { postId: Id; content: string; parentId?: Id }) {
  if (!postId) throw new Error('postId is required to create comment')
  if (!content.trim()) throw new Error('content is required to create comment')
  return agreed(aiHttpRequest.post(endpoints.commentCreate, { postId, content: content.trim(), ...(parentId && { parentId }) }, { read: reply(comment) }), t('postDetail.commentFailed'))
}

export async function deleteComment(commentId: Id) {
  if (!commentId) throw new Error('commentId is required to delete comment')
  return aiHttpRequest.delete(buildEndpoint(endpoints.commentDelete, { id: commentId }))
}
