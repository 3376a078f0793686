import { computed, reactive, shallowRef, toRef } from 'vue'
import { createComment, fetchComments, type PostComment } from '@/api/comments'
import { t } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { useForm } from '@/utils/form/form'
import { useSubmit } from '@/utils/form/submit'
import { usePagedList } from '@/utils/load/pagedList'
import { showToast } from '@/utils/screen/dialogs'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'
import { toLogin } from '@/utils/server/session'

/** The comment that the user is writing. */
export interface CommentDraft {
  text: string
  /** The comment being replied to. */
  replyTo: { id: Id; name: string } | null
}
const createDraft = (): CommentDraft => ({ text: '', replyTo: null })

/**
 * Loads the comments of a post and sends new ones.
 * @param changeCount called with 1 before a comment is sent, and with -1 if sending fails
 */
export function usePostComments(postId: string, changeCount: (change: 1 | -1) => void) {
  const store = useAppStore()
  const list = usePagedList(
    async (page, signal) => {
      const { content, last } = (await fetchComments(postId, { page: page - 1 }, signal)).data
      return { data: { list: content, totalPage: last ? page : page + 1 } }
    },
    { key: ({ id }) => id, immediate: postId !== '', refetchOnShow: true },
  )
  /** Comments that the user has sent from this page, newest first. */
  const sentComments = shallowRef<PostComment[]>([])
  const items = computed(() => [
    ...sentComments.value,
    ...list.items.filter(({ id }) => sentComments.value.every(comment => comment.id !== id)),
  ])
  const authorNames = computed(() => new Map(items.value.map(({ id, author }) => [String(id), author.name])))

  // a single field: text and `replyTo` of two different comments must not be combined
  const { form } = useForm(() => ({ draft: createDraft() }), { formId: postId })

  /** Creates a comment with a temporary id, to show it while it is being sent. */
  function createLocalComment(content: string, parentId?: Id): PostComment {
    const { nickname, avatar } = store.userInfo
    return {
      id: `temp_${Date.now()}`,
      parentId,
      content,
      author: { name: nickname || t('postDetail.me'), avatar },
      createdAt: getServerTime(),
    }
  }

  const { busy, submit } = useSubmit(async () => {
    const { draft } = form
    const { text, replyTo } = draft
    const comment = createLocalComment(text.trim(), replyTo?.id)
    sentComments.value = [comment, ...sentComments.value]
    changeCount(1)
    form.draft = createDraft()
    try {
      const { data } = await createComment({ postId, content: comment.content, parentId: comment.parentId })
      sentComments.value = sentComments.value.map(sent => (sent === comment ? { ...comment, id: data.id } : sent))
      showToast({ text: t('postDetail.commentSuccess'), icon: 'success' })
    } catch (error) {
      sentComments.value = sentComments.value.filter(sent => sent !== comment)
      changeCount(-1)
      // put the text back into the input, unless the user has started another comment
      if (!form.draft.text) form.draft = draft
      throw error
    }
  })

  return reactive({
    /** The comments, for `PagedList`. */
    list: { ...list, items },
    draft: toRef(form, 'draft'),
    busy,
    /** Returns the author of the comment to which this one replies, or undefined until that comment is loaded. */
    getRepliedTo: ({ parentId }: PostComment) => authorNames.value.get(String(parentId)),
    /** Whether the comment is still being sent: it has no server id yet, so nobody can reply to it. */
    isSending: ({ id }: PostComment) => String(id).startsWith('temp_'),
    send: async () => (store.isLogin ? submit() : toLogin()),
  })
}
