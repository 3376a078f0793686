import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { agreed, reply } from '@/utils/server/aiHttpRequest'
import { aiTravel } from '@/utils/server/backend'
import { getServerTime } from '@/utils/server/clock'
import { filled, flag, id, list, milliseconds, or, record, text, type Id, type Reader } from '@/utils/server/read'
import { findNewRow } from '@/utils/server/findNewRow'
import { avatar } from './posts'

export interface PostComment {
  id: Id
  /** The comment to which this one replies. */
  parentId?: Id
  content: string
  author: { name: string; avatar?: string }
  createdAt: number
}

const serverComment = record(
  { id, content: or(text, '') },
  { parentId: id, author: record({}, { displayName: filled, username: filled, avatarUrl: avatar }), createdAt: milliseconds, createTime: milliseconds },
)

const comment: Reader<PostComment> = value => {
  const sent = serverComment(value)
  if (!sent) return undefined
  const { author = {} } = sent
  return {
    id: sent.id,
    parentId: sent.parentId || undefined,
    content: sent.content,
    author: { name: author.displayName ?? author.username ?? t('postDetail.traveler'), avatar: author.avatarUrl },
    createdAt: sent.createdAt ?? sent.createTime ?? getServerTime(),
  }
}

/** A missing page is treated as empty. */
const page = or(record({ content: list(comment) }, { last: flag }), { content: [] })

/** Page numbers start at 0. */
export async function fetchComments(postId: Id, { page: at = 0, size = 10 } = {}, signal?: AbortSignal) {
  if (!postId) throw new Error('postId is required to fetch comments')
  return agreed(aiTravel.get(aiTravel.path(endpoints.commentsByPost, { postId }), { page: at, size }, { read: reply(page), signal }), t('postDetail.commentsLoadFailed'))
}

interface NewComment {
  postId: Id
  content: string
  /** The comment to which this one replies. */
  parentId?: Id
}

/** Searches the first comments for a new one. A reply to an old comment may be further down, so its absence proves nothing. */
const findComment = ({ postId, content, parentId }: NewComment) => {
  const find = findNewRow(
    async () => (await fetchComments(postId, { size: 50 })).data.content,
    comment => comment.content === content && String(comment.parentId ?? '') === String(parentId ?? ''),
    ({ id }) => ({ success: true, data: { id } }),
  )
  return parentId ? { find, otherwise: 'unknown' as const } : find
}

/** Returns the id of the new comment. */
export async function createComment({ postId, content, parentId }: NewComment) {
  if (!postId) throw new Error('postId is required to create comment')
  if (!content.trim()) throw new Error('content is required to create comment')
  const body = { postId, content: content.trim(), ...(parentId && { parentId }) }
  return agreed(aiTravel.post(endpoints.commentCreate, body, { read: reply(record({ id })), onLostResponse: findComment(body) }), t('postDetail.commentFailed'))
}

/** @public */
export async function deleteComment(commentId: Id) {
  if (!commentId) throw new Error('commentId is required to delete comment')
  return aiTravel.delete(aiTravel.path(endpoints.commentDelete, { id: commentId }), undefined, { onLostResponse: 'repeatable' })
}
