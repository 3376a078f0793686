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
 * all fields that the user has not changed. Drafts for which `isWanted` returns false are ignored.
 */
export function useDraft<E extends object>(name: DraftKey, { copy, fillUntouched }: DraftedForm, isWanted: (draft: Values) => boolean = () => true) {
  const key = [String(userId.value ?? ''), name]
  let isClosed = false
  onScopeDispose(() => (isClosed = true))
  const loaded = drafts.get(key).then(values => {
    if (!values || !isWanted(values)) return undefined
    if (!isClosed) fillUntouched(values)
    return values as (Values & Partial<E>) | undefined
  })

  return {
    /** Resolves to the stored draft, if there is one. */
    loaded,
    /** Resolves to whether the draft was stored. `more` holds values that are not form fields, such as the current step. */
    async save(more?: E) {
      const values = copy()
      const isSaved = await drafts.put(key, { ...values, ...more })
      if (isSaved && !isClosed) fillUntouched(values)
      return isSaved
    },
    clear: () => drafts.delete(key),
  }
}
