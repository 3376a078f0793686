import { onScopeDispose } from 'vue'
import { cloneForStorage } from '@/platform/storage'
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

/** The part of `useForm` that a draft needs. */
interface DraftedForm {
  copy(): Values
  fillUntouched(values: Values): void
  markAsSaved(values: Values): void
  earlierSubmission: Promise<void> | undefined
}

/**
 * Stores a draft of a form on the device, with its photos, for the current user. When the form opens, the draft fills
 * all fields that the user has not changed, unless `shouldRestore` is false.
 */
export function useDraft<E extends object>(
  draftKey: DraftKey,
  { copy, fillUntouched, markAsSaved, earlierSubmission }: DraftedForm,
  shouldRestore = true,
) {
  const key = [String(userId.value ?? ''), draftKey]
  let isClosed = false
  onScopeDispose(() => (isClosed = true))
  const loaded = (async () => {
    // a draft is deleted if its form is sent
    await earlierSubmission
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
      // a list or record of the form may change meanwhile
      const values = cloneForStorage(copy())
      const isSaved = await drafts.put(key, { ...values, ...extraValues })
      if (isSaved && !isClosed) markAsSaved(values)
      return isSaved
    },
    clear: () => drafts.delete(key),
  }
}
