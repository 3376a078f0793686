import { computed, inject, provide, ref, type InjectionKey, type Ref } from 'vue'
import { showToast } from '@/utils/screen/dialogs'

/** What is wrong in a form: a text by the name of its field, the first to be mended first. */
export type Faults = Record<string, string>

const FAULTS: InjectionKey<{ tries: Ref<number>; faults: Ref<Faults> }> = Symbol('faults')

/** For the screen that holds a form; each `FormField` shows what is wrong with it. */
export function useFaults(find: () => Faults) {
  /** How often the user tried to send. Nothing is called wrong before. */
  const tries = ref(0)
  const faults = computed(() => (tries.value ? find() : {}))
  provide(FAULTS, { tries, faults })
  return {
    /** Says what is wrong first, and brings it to view; true when nothing is. */
    passes() {
      tries.value++
      const [first] = Object.values(faults.value)
      if (first) showToast({ text: first, low: true })
      return !first
    },
    /** The form begins anew. */
    forget: () => (tries.value = 0),
  }
}

export const injectFaults = () => inject(FAULTS, { tries: ref(0), faults: ref<Faults>({}) })
