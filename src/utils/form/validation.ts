import { computed, inject, provide, ref, shallowRef, type InjectionKey, type Ref } from 'vue'
import { showToast } from '@/utils/screen/dialogs'

/** What is wrong in a form: a text by the name of its field, the first to be mended first. What has no text is right. */
export type FormErrors<K extends string = string> = Partial<Record<K, string | false>>

const VALIDATION: InjectionKey<{ submitCount: Ref<number>; errors: Ref<FormErrors> }> = Symbol('faults')

/** For the component that holds a form; each `FormField` in it shows what is wrong with it. */
export function useValidation<K extends string>(getErrors: () => FormErrors<K>) {
  /** How often the user tried to send. Nothing is called wrong before. */
  const submitCount = ref(0)
  /** The fields that the last try needed; without a name all of them. */
  const needed = shallowRef<readonly K[]>([])
  const errors = computed<FormErrors>(() => {
    if (!submitCount.value) return {}
    const all = Object.entries<string | false | undefined>(getErrors())
    return Object.fromEntries(all.filter(([field, text]) => text && (!needed.value.length || needed.value.includes(field as K))))
  })
  provide(VALIDATION, { submitCount: submitCount, errors: errors })
  return {
    /** Says what is wrong first, and brings it to view; true when nothing is. A button that needs only some fields names them. */
    validate(...fields: K[]) {
      needed.value = fields
      submitCount.value++
      const [first] = Object.values(errors.value)
      if (first) showToast({ text: first, high: true })
      return !first
    },
    /** The form begins anew. */
    clearErrors: () => (submitCount.value = 0),
  }
}

export const injectValidation = () => inject(VALIDATION, { submitCount: ref(0), errors: ref<FormErrors>({}) })
