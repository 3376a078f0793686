import { countryChoice, country } from '@/api/country'
import { storeSentCertification, getSentCertification } from '@/services/trade/sentCertification'
import { isPageOfCurrentUser } from '@/store/app'
import { useDraft } from '@/utils/form/draft'
import { useFormSubmission, type FormSubmissionOptions } from '@/utils/form/formSubmission'
import { usePage } from '@/utils/screen/page'
import { readRecord } from '@/utils/storage/cache'

const KEYS = {
  buyer: { draft: 'buyerCertDraft', country: 'buyerCompanyCountry', code: 'buyerCertPhoneCode' },
  supplier: { draft: 'supplierDraft', country: 'companyCountry', code: 'supplierCertPhoneCode' },
} as const

interface CompanyFormOptions<T, K extends string, P extends string> extends FormSubmissionOptions<T, K, P> {
  role: keyof typeof KEYS
  /** Starts from the last submitted values, to correct them. */
  again: boolean
}

/**
 * The form for a company certification. Restores unsaved input, or else the draft, or else (with `again`) the last
 * submitted values; a draft that was not based on these is then ignored. Country and calling code default to the last
 * selected ones.
 */
export function useCompanyForm<T extends { countryCode: string; phoneCode: string }, K extends string, P extends string>({
  role,
  again,
  send,
  ...options
}: CompanyFormOptions<T, K, P>) {
  const { page } = usePage()
  const keys = KEYS[role]
  const sent = again ? getSentCertification(role) : {}
  const goesOn = Object.keys(sent).length > 0
  const company = useFormSubmission({
    ...options,
    async send(form) {
      const isSent = await send(form)
      // Stores nothing if the user has signed out in the meantime.
      if (isSent && isPageOfCurrentUser(page)) storeSentCertification(role, company.copy())
      if (isSent) await draft.clear()
      return isSent
    },
    // A separate id, so that input from a new form is not restored over submitted values.
    formId: goesOn ? `${role} again` : role,
    persist: true,
  })
  const fillUntouched = company.fillUntouched as (values: object) => void

  const usual = { countryCode: readRecord(keys.country, countryChoice)?.code ?? '', phoneCode: readRecord(keys.code, country)?.phoneCode ?? '' }
  const fillGaps = () => fillUntouched(Object.fromEntries(Object.entries(usual).filter(([field]) => !company.form[field as keyof typeof usual])))
  fillUntouched(sent)
  fillGaps()
  const draft = useDraft<{ step?: number }>(keys.draft, { copy: () => ({ ...company.copy(), goesOn }), fillUntouched }, draft => !goesOn || draft.goesOn === true)
  void draft.loaded.then(fillGaps)

  return { ...company, draft }
}
