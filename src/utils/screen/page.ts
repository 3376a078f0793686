import { computed, inject, onMounted, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'
import type { PagePath, PageQuery } from '@/config/pages'
import { isAwaitingSignIn } from '@/utils/server/session'
import { closePages, registerOverlay, getTopPage, type OpenPage } from './pageStack'

/** The page that a component belongs to. */
export const PAGE_KEY: InjectionKey<OpenPage> = Symbol('page')
/** Whether the tab panel that a component belongs to is visible: see `TabPanel`. */
export const PANEL_VISIBLE_KEY: InjectionKey<Readonly<Ref<boolean>>> = Symbol('part')

const isAppVisible = ref(document.visibilityState === 'visible')
document.addEventListener('visibilitychange', () => (isAppVisible.value = document.visibilityState === 'visible'))

const isInFront = (page: OpenPage) => getTopPage()?.id === page.id && !isAwaitingSignIn(page)

/** Returns the page of the calling component, and whether the user can see that component's part of it. */
export function usePage() {
  const page = inject(PAGE_KEY)
  if (!page) throw new Error('Only a component of a page can ask for it')
  const isPanelVisible = inject(PANEL_VISIBLE_KEY, undefined)
  return { page, isVisible: computed(() => isAppVisible.value && isInFront(page) && isPanelVisible?.value !== false) }
}

/**
 * Returns the query of the page, typed by its path. It does not change: use `page.query` for values that
 * `updatePageQuery` sets later.
 */
export const usePageQuery = <P extends PagePath>(_path: P) => usePage().page.query as PageQuery<P>

/**
 * Makes the text of the phone's status bar white, for components that draw something dark behind it. Otherwise it is
 * black.
 */
export function useWhiteStatusBarText(isNeeded = () => true) {
  const { page } = usePage()
  const count = (now: boolean, _: unknown, onCleanup: (undo: () => void) => void) => {
    if (!now) return
    page.darkBarCount++
    onCleanup(() => page.darkBarCount--)
  }
  watch(isNeeded, count, { immediate: true })
}

/** Sets the document title while the page is on top. If several components set one, the last change applies. */
export function usePageTitle(title: () => string | undefined) {
  const page = inject(PAGE_KEY, undefined)
  watch(title, now => page && now && (page.title = now), { immediate: true })
}

/**
 * Runs each time `isVisible` of `usePage` becomes true, for example when the page is opened or uncovered, or the user
 * returns to the app.
 */
export function onPageShow(callback: () => void) {
  const { isVisible } = usePage()
  onMounted(() => watch(isVisible, now => now && callback(), { immediate: true, flush: 'post' }))
}

/**
 * Runs each time `isVisible` of `usePage` becomes false, for example when the page is covered or closed, or the user
 * leaves the app.
 */
export function onPageHide(callback: () => void) {
  const { isVisible } = usePage()
  // synchronous, because the watchers of a closing page are stopped before the next flush
  watch(isVisible, now => now || callback(), { flush: 'sync' })
}

/**
 * Returns functions to start timers, which are cleared when the component is unmounted. None can be started afterwards.
 */
export function useTimers() {
  const stopFunctions = new Set<() => void>()
  let isDisposed = false
  onScopeDispose(() => {
    isDisposed = true
    stopFunctions.forEach(stop => stop())
  })
  const register = (stop: () => void) => {
    stopFunctions.add(stop)
    return () => {
      stopFunctions.delete(stop)
      stop()
    }
  }
  return {
    /** Like `setTimeout`. Returns a function that clears the timer. */
    after(ms: number, callback: () => void) {
      if (isDisposed) return () => {}
      const stop = register(() => clearTimeout(timer))
      const timer = setTimeout(() => {
        stop()
        callback()
      }, ms)
      return stop
    },
    /** Like `setInterval`. Returns a function that clears the timer. */
    every(ms: number, callback: () => void) {
      if (isDisposed) return () => {}
      const timer = setInterval(callback, ms)
      return register(() => clearInterval(timer))
    },
  }
}

/**
 * Returns a function that goes back after a delay, for example after a success message. If the user has opened another
 * page meanwhile, only closes this one below it. Until then the page is marked as closing, so that `useSubmit` sends
 * nothing more.
 */
export function useDelayedGoBack() {
  const { page } = usePage()
  const { after } = useTimers()
  return (ms: number, count = 1) => {
    page.isClosing = true
    return after(ms, () => closePages(page, count))
  }
}

/**
 * Closes a dialog or sheet when the user goes back, and hides it while its page is covered. Returns whether it is
 * visible.
 */
export function useCloseOnBack(show: Ref<boolean>) {
  const page = inject(PAGE_KEY, undefined)
  const isShown = computed(() => show.value && (!page || isInFront(page)))
  watch(isShown, (now, _, onCleanup) => now && onCleanup(registerOverlay(() => (show.value = false))), {
    immediate: true,
  })
  return isShown
}
