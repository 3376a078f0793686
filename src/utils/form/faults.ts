import { computed, inject, provide, ref, shallowRef, type InjectionKey, type Ref } from 'vue'
import { showToast } from '@/utils/screen/dialogs'

/** What is wrong in a form: a text by the name of its field, the first to be mended first. What has no text is right. */
export type Faults<K extends string = string> = Partial<Record<K, string | false>>

const FAULTS: InjectionKey<{ tries: Ref<number>; faults: Ref<Faults> }> = Symbol('faults')

/** For the component that holds a form; each `FormField` in it shows what is wrong with it. */
export function useFaults<K extends string>(find: () => Faults<K>) {
  /** How often the user tried to send. Nothing is called wrong before. */
  const tries = ref(0)
  /** The fields that the last try needed; without a name all of them. */
  const needed = shallowRef<readonly K[]>([])
  const faults = computed<Faults>(() => {
    if (!tries.value) return {}
    const all = Object.entries<string | false | undefined>(find())
    return Object.fromEntries(all.filter(([field, text]) => text && (!needed.value.length || needed.value.includes(field as K))))
  })
  provide(FAULTS, { tries, faults })
  return {
    /** Says what is wrong first, and brings it to view; true when nothing is. A button that needs only some fields names them. */
    passes(...fields: K[]) {
      needed.value = fields
      tries.value++
      const [first] = Object.values(faults.value)
      if (first) showToast({ text: first, high: true })
      return !first
    },
    /** The form begins anew. */
    forget: () => (tries.value = 0),
  }
}

export const injectFaults = () => inject(FAULTS, { tries: ref(0), faults: ref<Faults>({}) })
