import { usePage } from '@/utils/screen/page'
import { useForm, type FormOptions } from './form'
import { useSubmit } from './submit'
import { useValidation, type FormErrors } from './validation'

interface FormSubmissionOptions<T, K extends string, P extends string> extends FormOptions<T, P> {
  /** Returns the initial value of every field. */
  start: () => T
  validate: (form: T) => FormErrors<K>
  /** Sends the valid form. Returns whether it was sent, so that its input can be discarded. */
  send: (form: T) => Promise<boolean>
}

/**
 * A form with one submission: joins `useForm`, `useValidation` and `useSubmit`. `submit` returns true once the form was
 * sent and cleared. The values stay visible if the page is already closing (see `useDelayedGoBack`).
 */
export function useFormSubmission<T extends object, K extends string, P extends string = never>({ start, validate: getErrors, send, ...options }: FormSubmissionOptions<T, K, P>) {
  const { page } = usePage()
  const values = useForm(start, options)
  const { validate, clearErrors } = useValidation(() => getErrors(values.form))

  const { busy, submit } = useSubmit(async () => {
    if (!validate()) return false
    const isSent = await send(values.form)
    // the page discards the input itself when it closes
    if (isSent && !page.isClosing) {
      values.reset()
      clearErrors()
    }
    return isSent
  })
  return { ...values, clearErrors, busy, submit }
}
