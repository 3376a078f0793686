import { onScopeDispose } from 'vue'
import { userId } from '@/utils/server/session'
import { getInputStore } from '@/utils/storage/userInput'

type DraftKey = 'demandPublishDraft' | 'supplierPooductDraft' | 'buyerCertDraft' | 'supplierDraft'
type Values = Record<string, unknown>

const drafts = getInputStore<Values>('drafts')

/** What `useForm` gives, as far as a draft needs it. */
interface DraftedForm {
  copy: () => Values
  fillUntouched: (values: Values) => void
}

/**
 * The draft of a form: kept on the phone whole, with its photos, for the user who wrote it, until it is forgotten. It
 * fills the form as it opens; what the user had entered since, or enters meanwhile, stays. One that is not wanted
 * there counts as none.
 */
export function useDraft<E extends object>(name: DraftKey, { copy, fillUntouched: fillUntouched }: DraftedForm, isWanted: (draft: Values) => boolean = () => true) {
  const key = [String(userId.value ?? ''), name]
  let isClosed = false
  onScopeDispose(() => (isClosed = true))
  const loaded = drafts.get(key).then(values => {
    if (!values || !isWanted(values)) return undefined
    if (!isClosed) fillUntouched(values)
    return values as (Values & Partial<E>) | undefined
  })

  return {
    /** What the draft held, where there is one. */
    loaded,
    /** True when the phone has taken it; also for a form that is closing. `more` is what belongs to it beside the form, such as its step. */
    async save(more?: E) {
      const values = copy()
      const isSaved = await drafts.put(key, { ...values, ...more })
      if (isSaved && !isClosed) fillUntouched(values)
      return isSaved
    },
    clear: () => drafts.delete(key),
  }
}
