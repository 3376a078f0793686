import { countryChoiceSchema, countrySchema } from '@/api/country'
import { storeSentCertification, getSentCertification } from '@/services/trade/sentCertification'
import { isPageOfCurrentUser } from '@/store/app'
import { useDraft } from '@/utils/form/draft'
import { useFormSubmission, type FormSubmissionOptions } from '@/utils/form/formSubmission'
import { usePage } from '@/utils/screen/page'
import { readRecord } from '@/utils/storage/cache'

/**
 * The keys under which the drafts of a new application and of a correction, the country and the calling code are
 * stored.
 */
const STORED_KEYS = {
  buyer: {
    draft: 'buyerCertDraft',
    correction: 'buyerCertCorrection',
    country: 'buyerCompanyCountry',
    code: 'buyerCertPhoneCode',
  },
  supplier: {
    draft: 'supplierDraft',
    correction: 'supplierCorrection',
    country: 'companyCountry',
    code: 'supplierCertPhoneCode',
  },
} as const

interface CompanyFormOptions<T, K extends string, P extends string> extends FormSubmissionOptions<T, K, P> {
  role: keyof typeof STORED_KEYS
  /** Whether the user applies again: the form then starts with the values that were last submitted. */
  again: boolean
}

/**
 * The form to apply for a company's certification. Each field starts with the first of these that exists: input that
 * was not sent, the draft, and with `again` the value that was last submitted. Country and calling code default to
 * those last selected.
 */
export function useCompanyForm<
  T extends { countryCode: string; phoneCode: string },
  K extends string,
  P extends string,
>({ role, again, send, ...options }: CompanyFormOptions<T, K, P>) {
  const { page } = usePage()
  const keys = STORED_KEYS[role]
  const submittedValues = again ? getSentCertification(role) : {}
  const isBasedOnSubmitted = Object.keys(submittedValues).length > 0
  // a separate id: unsent input of a form that started empty must not replace the submitted values
  const correctionId = `${role} again`
  const company = useFormSubmission({
    ...options,
    async send(form, endSending) {
      if (!(await send(form, endSending))) return false
      // the user may have signed out in the meantime
      if (isPageOfCurrentUser(page)) storeSentCertification(role, company.copy())
      // the next correction will be based on this application. A new application stays: it may be for another company
      company.deleteInputOf(correctionId)
      await Promise.all([draft.clear(), correctionDraft.clear()])
      return true
    },
    formId: isBasedOnSubmitted ? correctionId : role,
    persist: true,
  })
  const fillUntouched = company.fillUntouched as (values: object) => void

  const defaults = {
    countryCode: readRecord(keys.country, countryChoiceSchema)?.code ?? '',
    phoneCode: readRecord(keys.code, countrySchema)?.phoneCode ?? '',
  }
  const fillDefaults = () =>
    fillUntouched(
      Object.fromEntries(Object.entries(defaults).filter(([field]) => !company.form[field as keyof typeof defaults])),
    )
  fillUntouched(submittedValues)
  // the form may have been opened again while a correction is being sent, which replaces these values
  if (isBasedOnSubmitted) void company.earlierSubmission?.then(() => fillUntouched(getSentCertification(role)))
  fillDefaults()
  const newDraft = useDraft<{ step?: number }>(keys.draft, company, !isBasedOnSubmitted)
  const correctionDraft = useDraft<{ step?: number }>(keys.correction, company, isBasedOnSubmitted)
  const draft = isBasedOnSubmitted ? correctionDraft : newDraft
  void draft.loaded.then(fillDefaults)

  return { ...company, draft }
}
