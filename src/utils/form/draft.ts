import { onScopeDispose } from 'vue'
import { usePage } from '@/utils/screen/page'
import { userId } from '@/utils/server/session'
import { getInputStore } from '@/utils/storage/userInput'

type DraftKey =
  | 'demandPublishDraft'
  | 'supplierPooductDraft'
  | 'buyerCertDraft'
  | 'buyerCertCorrection'
  | 'supplierDraft'
  | 'supplierCorrection'
type Values = Record<string, unknown>

const drafts = getInputStore<Values>('drafts')

/** Requests of closed forms that are still running, by user and draft. A draft is deleted if its form is sent. */
const runningRequests = new Map<string, Promise<unknown>>()

/** The part of `useForm` that a draft needs. */
interface DraftedForm {
  copy(): Values
  fillUntouched(values: Values): void
  markAsSaved(values: Values): void
}

/**
 * Stores a draft of a form on the device, with its photos, for the current user. When the form opens, the draft fills
 * all fields that the user has not changed, unless `shouldRestore` is false.
 */
export function useDraft<E extends object>(
  draftKey: DraftKey,
  { copy, fillUntouched, markAsSaved }: DraftedForm,
  shouldRestore = true,
) {
  const key = [String(userId.value ?? ''), draftKey]
  const { page } = usePage()
  let isClosed = false
  onScopeDispose(() => {
    isClosed = true
    if (page.runningRequests.size) runningRequests.set(key.join(' '), Promise.allSettled([...page.runningRequests]))
  })
  const loaded = (async () => {
    await runningRequests.get(key.join(' '))
    const values = shouldRestore && (await drafts.get(key))
    if (!values) return undefined
    if (!isClosed) fillUntouched(values)
    return values as (Values & Partial<E>) | undefined
  })()

  return {
    /** Resolves to the stored draft, or undefined if there is none or it must not be restored. */
    loaded,
    /**
     * Resolves to whether the draft was stored. `extraValues` are values that are not form fields, such as the current
     * step.
     */
    async save(extraValues?: E) {
      const values = copy()
      const isSaved = await drafts.put(key, { ...values, ...extraValues })
      if (isSaved && !isClosed) markAsSaved(values)
      return isSaved
    },
    clear: () => drafts.delete(key),
  }
}
