import { reactive } from 'vue'

/** Values of the running app that screens share; nothing of it is kept. */
export const globalData = reactive({
  direction: 'ltr' as 'ltr' | 'rtl',
  /** Height under the screens' own headers, in layout units; known after the launch. */
  navHeight: undefined as number | undefined,
  /** Whether the main backend can be reached; absent until the launch has begun. */
  healthChecker: undefined as { readonly state: { readonly networkReady: boolean } } | undefined,
})
