import { computed, inject, provide, ref, shallowRef, type InjectionKey, type Ref } from 'vue'
import { showToast } from '@/utils/screen/dialogs'

/**
 * Error messages by field name, in the order of the form: a toast shows the first. Fields without a message are valid.
 */
export type FormErrors<K extends string = string> = Partial<Record<K, string | false>>

const VALIDATION: InjectionKey<{ submitCount: Ref<number>; errors: Ref<FormErrors> }> = Symbol('validation')

/** Validates the form in the calling component. Each `FormField` in it shows its own error. */
export function useValidation<K extends string>(getErrors: () => FormErrors<K>) {
  /** Number of attempts to submit. No errors are shown before the first. */
  const submitCount = ref(0)
  /** The fields that the last attempt validated; empty if it validated all. */
  const validatedFields = shallowRef<readonly K[]>([])
  const errors = computed<FormErrors>(() => {
    if (!submitCount.value) return {}
    const all = Object.entries<string | false | undefined>(getErrors())
    return Object.fromEntries(
      all.filter(
        ([field, text]) => text && (!validatedFields.value.length || validatedFields.value.includes(field as K)),
      ),
    )
  })
  provide(VALIDATION, { submitCount, errors })
  return {
    /** Validates the given fields, or all, and shows the first error. Returns whether there is none. */
    validate(...fields: K[]) {
      validatedFields.value = fields
      submitCount.value++
      const [firstError] = Object.values(errors.value)
      if (firstError) showToast({ text: firstError, high: true })
      return !firstError
    },
    /** Hides all errors until the next attempt. */
    clearErrors: () => (submitCount.value = 0),
  }
}

/** Returns the validation of the form that the calling component belongs to. */
export const injectValidation = () => inject(VALIDATION, { submitCount: ref(0), errors: ref<FormErrors>({}) })
