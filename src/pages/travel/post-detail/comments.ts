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
  /** The comment that is replied to. */
  replyTo: { id: Id; name: string } | null
}

/** What people say about a post, and what the user is about to say. `count` hears of each comment that comes or goes. */
export function useComments(postId: string, count: (change: 1 | -1) => void) {
  const store = useAppStore()
  const list = usePagedList(
    async (page, signal) => {
      const { content, last } = (await fetchComments(postId, { page: page - 1 }, signal)).data
      return { data: { list: content, totalPage: last ? page : page + 1 } }
    },
    { key: ({ id }) => id, immediate: postId !== '' },
  )
  /** Written here, the newest first. */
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
      // unless the user has begun another
      if (!form.text) Object.assign(form, { text, replyTo })
      throw failure
    }
  })

  return reactive({
    /** For `PagedList`. */
    list: { items, state: list.state, getKey: list.getKey, refetch: list.refetch, more: list.more },
    draft: form,
    busy,
    /** Whose comment this one replies to; nothing while that is on a later page. */
    repliedTo: ({ parentId }: PostComment) => names.value.get(String(parentId)),
    /** Until the server knows it, nobody can reply to it. */
    isOnItsWay: ({ id }: PostComment) => String(id).startsWith('temp_'),
    send: async () => (store.isLogin ? submit() : toLogin()),
  })
}
