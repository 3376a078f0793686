import { countryChoice, country } from '@/api/country'
import { storeSentCertification, getSentCertification } from '@/services/trade/sentCertification'
import { isPageOfCurrentUser } from '@/store/app'
import { useDraft } from '@/utils/form/draft'
import { useForm } from '@/utils/form/form'
import type { Uploads } from '@/utils/form/uploads'
import { usePage } from '@/utils/screen/page'
import { readRecord } from '@/utils/storage/cache'

const KEYS = {
  buyer: { draft: 'buyerCertDraft', country: 'buyerCompanyCountry', code: 'buyerCertPhoneCode' },
  supplier: { draft: 'supplierDraft', country: 'companyCountry', code: 'supplierCertPhoneCode' },
} as const

/**
 * The form for a company certification. Restores unsaved input, or else the draft, or else (with `again`) the last
 * submitted values; a draft that was not based on these is then ignored. Country and calling code default to the last
 * selected ones.
 */
export function useCompanyForm<T extends { countryCode: string; phoneCode: string }, P extends string>(
  role: keyof typeof KEYS,
  start: () => T,
  pictures: Record<P, Uploads>,
  again: boolean,
) {
  const { page } = usePage()
  const keys = KEYS[role]
  const sent = again ? getSentCertification(role) : {}
  const goesOn = Object.keys(sent).length > 0
  // A separate id, so that input from a new form is not restored over submitted values.
  const held = useForm(start, { formId: goesOn ? `${role} again` : role, pictures, persist: true })
  const fillUntouched = held.fillUntouched as (values: object) => void

  const usual = { countryCode: readRecord(keys.country, countryChoice)?.code ?? '', phoneCode: readRecord(keys.code, country)?.phoneCode ?? '' }
  const fillGaps = () => fillUntouched(Object.fromEntries(Object.entries(usual).filter(([field]) => !held.form[field as keyof typeof usual])))
  fillUntouched(sent)
  fillGaps()
  const draft = useDraft<{ step?: number }>(keys.draft, { copy: () => ({ ...held.copy(), goesOn }), fillUntouched }, draft => !goesOn || draft.goesOn === true)
  void draft.loaded.then(fillGaps)

  return {
    ...held,
    draft,
    /** Call this after the form was submitted successfully. */
    async finishSubmission() {
      // Stores nothing if the user has signed out in the meantime.
      if (isPageOfCurrentUser(page)) storeSentCertification(role, held.copy())
      held.reset()
      await draft.clear()
    },
  }
}
