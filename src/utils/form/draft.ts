import { onScopeDispose } from 'vue'
import { userId } from '@/utils/server/session'
import { getInputStore } from '@/utils/storage/userInput'

type DraftKey = 'demandPublishDraft' | 'supplierPooductDraft' | 'buyerCertDraft' | 'supplierDraft'
type Values = Record<string, unknown>

const drafts = getInputStore<Values>('drafts')

/** The part of `useForm` that a draft needs. */
interface DraftedForm {
  copy: () => Values
  fillUntouched: (values: Values) => void
}

/**
 * Stores a draft of a form on the device, with its photos, for the current user. When the form opens, the draft fills
 * all fields that the user has not changed. `shouldRestore` can reject a stored draft.
 */
export function useDraft<E extends object>(draftKey: DraftKey, { copy, fillUntouched }: DraftedForm, shouldRestore: (draft: Values) => boolean = () => true) {
  const key = [String(userId.value ?? ''), draftKey]
  let isClosed = false
  onScopeDispose(() => (isClosed = true))
  const loaded = drafts.get(key).then(values => {
    if (!values || !shouldRestore(values)) return undefined
    if (!isClosed) fillUntouched(values)
    return values as (Values & Partial<E>) | undefined
  })

  return {
    /** Resolves to the stored draft, or undefined if there is none or `shouldRestore` has rejected it. */
    loaded,
    /** Resolves to whether the draft was stored. `extraValues` are values that are not form fields, such as the current step. */
    async save(extraValues?: E) {
      const values = copy()
      const isSaved = await drafts.put(key, { ...values, ...extraValues })
      if (isSaved && !isClosed) fillUntouched(values)
      return isSaved
    },
    clear: () => drafts.delete(key),
  }
}
