import { reactive } from 'vue'

/** Values that screens share while the app runs; they are not saved. */
export const globalData = reactive({
  direction: 'ltr' as 'ltr' | 'rtl',
  /** Height below the screens' own headers, in layout units; set after the launch. */
  navHeight: undefined as number | undefined,
  /** Whether the main backend can be reached; `undefined` until the launch has begun. */
  healthChecker: undefined as { readonly state: { readonly networkReady: boolean } } | undefined,
})
