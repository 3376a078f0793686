import { computed, reactive, shallowRef } from 'vue'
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

export interface Draft {
  text: string
  /** The comment being replied to. */
  replyTo: { id: Id; name: string } | null
}

/** Loads the comments of a post and sends new ones. `count` is called whenever a comment is added or removed. */
export function useComments(postId: string, count: (change: 1 | -1) => void) {
  const store = useAppStore()
  const list = usePagedList(
    async (page, signal) => {
      const { content, last } = (await fetchComments(postId, { page: page - 1 }, signal)).data
      return { data: { list: content, totalPage: last ? page : page + 1 } }
    },
    { key: ({ id }) => id, immediate: postId !== '' },
  )
  /** Comments sent from this page, newest first. */
  const own = shallowRef<PostComment[]>([])
  const items = computed(() => [...own.value, ...list.items.filter(({ id }) => own.value.every(comment => comment.id !== id))])
  const names = computed(() => new Map(items.value.map(({ id, author }) => [String(id), author.name])))

  const { form } = useForm((): Draft => ({ text: '', replyTo: null }), { formId: postId })

  function written(content: string, parentId?: Id): PostComment {
    const { nickname, avatar } = store.userInfo
    return { id: `temp_${Date.now()}`, parentId, content, author: { name: nickname || t('postDetail.me'), avatar }, createdAt: getServerTime() }
  }

  const { busy, submit } = useSubmit(async () => {
    const { text, replyTo } = form
    const comment = written(text.trim(), replyTo?.id)
    own.value = [comment, ...own.value]
    count(1)
    Object.assign(form, { text: '', replyTo: null })
    try {
      const { data } = await createComment({ postId, content: comment.content, parentId: comment.parentId })
      own.value = own.value.map(one => (one === comment ? { ...comment, id: data.id } : one))
      showToast({ text: t('postDetail.commentSuccess'), icon: 'success' })
    } catch (failure) {
      own.value = own.value.filter(one => one !== comment)
      count(-1)
      // unless the user has started another comment
      if (!form.text) Object.assign(form, { text, replyTo })
      throw failure
    }
  })

  return reactive({
    /** For `PagedList`. */
    list: { items, state: list.state, getKey: list.getKey, refetch: list.refetch, more: list.more },
    draft: form,
    busy,
    /** Returns the author of the parent comment, or undefined until that comment is loaded. */
    repliedTo: ({ parentId }: PostComment) => names.value.get(String(parentId)),
    /** Comments without a server id cannot be replied to yet. */
    isOnItsWay: ({ id }: PostComment) => String(id).startsWith('temp_'),
    send: async () => (store.isLogin ? submit() : toLogin()),
  })
}
