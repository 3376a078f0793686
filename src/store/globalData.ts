import { reactive } from 'vue'

/** Values that all screens share while the app runs. */
export const globalData = reactive({
  direction: 'ltr' as 'ltr' | 'rtl',
  /**
   * Height of status bar and title bar together, in units of 1/750 of the screen's width. Set after the start of the
   * app.
   */
  navHeight: undefined as number | undefined,
  /** Knows whether the main backend can be reached. Undefined until the first check. */
  healthChecker: undefined as { readonly state: { readonly networkReady: boolean } } | undefined,
})
