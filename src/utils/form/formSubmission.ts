import { onScopeDispose, watch } from 'vue'
import { usePage } from '@/utils/screen/page'
import { useForm, type FormOptions } from './form'
import { useSteps } from './steps'
import { useSubmit } from './submit'
import type { Uploads } from './uploads'
import type { FormErrors } from './validation'

export interface FormSubmissionOptions<T, K extends string, P extends string> extends FormOptions<T, P> {
  /** Must return every field. */
  getInitialValues: () => T
  validate?: (form: T) => FormErrors<K>
  /** The validated fields of each step, for a form with several steps (see `StepPage`). */
  steps?: readonly (readonly K[])[]
  /** Retries failed uploads of `pictures` before the validation, for forms that are invalid with them. */
  retryPictures?: boolean
  /**
   * Sends the valid form. Returns whether it was sent, so that its input can be discarded. With `persist`, users are
   * warned that the form may have arrived if the app is closed meanwhile; `endSending` ends this early, once another
   * submission sends nothing twice.
   */
  send: (form: T, endSending: () => void) => Promise<boolean>
  /** Keeps the sent values visible instead of restoring the initial ones. */
  keepValues?: boolean
  /** Does not wait for an earlier submission when the form is opened again. */
  parallel?: boolean
}

/**
 * A form with one submission: joins `useForm`, `useValidation` and `useSubmit`. `submit` resolves to true if the form
 * was sent. Then the initial values are restored, except with `keepValues` or if the page is closing (see
 * `useDelayedGoBack`). A form that is opened again while it is being sent stays busy until that has ended.
 */
export function useFormSubmission<T extends object, K extends string = never, P extends string = never>({
  getInitialValues,
  validate: getErrors = () => ({}),
  steps,
  send,
  keepValues,
  parallel,
  retryPictures,
  ...options
}: FormSubmissionOptions<T, K, P>) {
  const { page } = usePage()
  /**
   * With `keepValues`: whether the form still shows exactly what was sent. If so, it is not kept as unsent input when
   * the form closes.
   */
  let isSentVersion = false
  let isClosed = false
  // before `useForm`, which keeps unsent input when the form closes
  onScopeDispose(() => {
    isClosed = true
    if (isSentVersion) values.reset()
  })
  let submission: Promise<unknown> | undefined
  const { markAsSending, ...values } = useForm(getInitialValues, options, () => submission)
  if (keepValues)
    watch(
      () => values.form,
      () => (isSentVersion = false),
      { deep: true, flush: 'sync' },
    )
  const { validateAll, ...validation } = useSteps(steps ?? [], () => getErrors(values.form))

  /** Waits for the uploads only if they are all that makes the form invalid: other errors are shown at once. */
  async function retryFailedPictures() {
    const uploads: Record<string, Uploads> = options.pictures ?? {}
    const hasFailedPicture = (field: string) => uploads[field]?.pictures.some(({ state }) => state === 'failed')
    const hasOtherErrors = Object.entries(getErrors(values.form)).some(
      ([field, error]) => error && !hasFailedPicture(field),
    )
    const retries = Promise.all(Object.values(uploads).map(({ retryFailed }) => retryFailed()))
    if (!hasOtherErrors) await retries
  }

  async function validateAndSend() {
    if (retryPictures) await retryFailedPictures()
    const isValid = steps ? await validateAll() : validation.validate()
    if (!isValid) return false
    const endSending = markAsSending()
    const isSent = await send(values.form, endSending).finally(endSending)
    // the page discards the input itself when it closes
    if (isSent && !page.isClosing) {
      if (keepValues && !isClosed) isSentVersion = true
      else values.reset()
      validation.clearErrors()
    }
    return isSent
  }
  const { busy, submit } = useSubmit(() => {
    const request = validateAndSend()
    submission = request.catch(() => {}).finally(() => (submission = undefined))
    return request
  })
  // otherwise, input that is refused later would be mixed with what the user enters now
  if (values.earlierSubmission && !parallel) {
    busy.value = true
    void values.earlierSubmission.finally(() => (busy.value = false))
  }
  return { ...values, ...validation, busy, submit }
}
