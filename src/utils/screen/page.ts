import { computed, inject, onMounted, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'
import type { PagePath, PageQuery } from '@/config/pages'
import { isAwaitingSignIn } from '@/utils/server/session'
import { goBack, registerOverlay, getTopPage, type OpenPage } from './pageStack'

/** The page that a component belongs to. */
export const PAGE: InjectionKey<OpenPage> = Symbol('page')
/** Whether the part of the page that a component belongs to is visible: see `TabPanel`. */
export const PART_SHOWN: InjectionKey<Readonly<Ref<boolean>>> = Symbol('part')

const isAppVisible = ref(document.visibilityState === 'visible')
document.addEventListener('visibilitychange', () => (isAppVisible.value = document.visibilityState === 'visible'))

const isInFront = (page: OpenPage) => getTopPage()?.id === page.id && !isAwaitingSignIn(page)

export function usePage() {
  const page = inject(PAGE)
  if (!page) throw new Error('Only a component of a page can ask for it')
  const part = inject(PART_SHOWN, undefined)
  return { page, isVisible: computed(() => isAppVisible.value && isInFront(page) && part?.value !== false) }
}

/** Returns the query of the page, typed by its path. */
export const usePageQuery = <P extends PagePath>(_path: P) => usePage().page.query as PageQuery<P>

/** Uses dark status-bar text while a white bar is under it. */
export function useDarkStatusBarText(isNeeded: () => boolean) {
  const { page } = usePage()
  // immediate, to reset the value when the screen is set up again
  watch(isNeeded, now => (page.hasDarkStatusBarText = now), { immediate: true })
}

/** Sets the document title while the page is on top. If several components set one, the last change applies. */
export function usePageTitle(title: () => string | undefined) {
  const page = inject(PAGE, undefined)
  watch(title, now => page && now && (page.title = now), { immediate: true })
}

/** Runs each time the page becomes visible: when it is opened, uncovered, or the user returns to the app. */
export function onPageShow(callback: () => void) {
  const { isVisible } = usePage()
  onMounted(() => watch(isVisible, now => now && callback(), { immediate: true, flush: 'post' }))
}

/** Runs each time the page is covered or closed, or the user leaves the app. */
export function onPageHide(callback: () => void) {
  const { isVisible } = usePage()
  // synchronous, because the watchers of a closing page are stopped before the next flush
  watch(isVisible, now => now || callback(), { flush: 'sync' })
}

/** Timers that are cleared when the component is unmounted. None can be started afterwards. */
export function useTimers() {
  const ends = new Set<() => void>()
  let ended = false
  onScopeDispose(() => {
    ended = true
    ends.forEach(end => end())
  })
  const register = (end: () => void) => {
    ends.add(end)
    return () => {
      ends.delete(end)
      end()
    }
  }
  return {
    after(ms: number, run: () => void) {
      if (ended) return () => {}
      const stop = register(() => clearTimeout(timer))
      const timer = setTimeout(() => {
        stop()
        run()
      }, ms)
      return stop
    },
    every(ms: number, run: () => void) {
      if (ended) return () => {}
      const timer = setInterval(run, ms)
      return register(() => clearInterval(timer))
    },
  }
}

/**
 * Returns a function that goes back after a delay, for example after a success message, if the page is still on top.
 * Until then the page is marked as closing, so that `useSubmit` sends nothing more.
 */
export function useDelayedGoBack() {
  const { page } = usePage()
  const { after } = useTimers()
  return (ms: number, count = 1) => {
    page.isClosing = true
    return after(ms, () => getTopPage()?.id === page.id && goBack(count))
  }
}

/** Closes a dialog or sheet when the user goes back, and hides it while its page is covered. Returns whether it is visible. */
export function useCloseOnBack(show: Ref<boolean>) {
  const page = inject(PAGE, undefined)
  const isShown = computed(() => show.value && (!page || isInFront(page)))
  watch(isShown, (now, _, onCleanup) => now && onCleanup(registerOverlay(() => (show.value = false))), { immediate: true })
  return isShown
}
