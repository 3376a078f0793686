import { computed, inject, onMounted, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'
import type { PagePath, PageQuery } from '@/config/pages'
import { isAwaitingSignIn } from '@/utils/server/session'
import { goBack, registerOverlay, getTopPage, type OpenPage } from './pageStack'

/** The page that a component belongs to. */
export const PAGE: InjectionKey<OpenPage> = Symbol('page')
/** Whether the part of the page that a component belongs to is on view: see `TabPanel`. */
export const PART_SHOWN: InjectionKey<Readonly<Ref<boolean>>> = Symbol('part')

const appOnView = ref(document.visibilityState === 'visible')
document.addEventListener('visibilitychange', () => (appOnView.value = document.visibilityState === 'visible'))

const isInFront = (page: OpenPage) => getTopPage()?.id === page.id && !isAwaitingSignIn(page)

export function usePage() {
  const page = inject(PAGE)
  if (!page) throw new Error('Only a component of a page can ask for it')
  const part = inject(PART_SHOWN, undefined)
  return { page, isVisible: computed(() => appOnView.value && isInFront(page) && part?.value !== false) }
}

/** What the screen was opened with. */
export const usePageQuery = <P extends PagePath>(_path: P) => usePage().page.query as PageQuery<P>

/** The phone's clock turns dark for as long as a white bar stands beneath it. */
export function useDarkStatusBarText(isThere: () => boolean) {
  const { page } = usePage()
  // a screen that begins anew has none again
  watch(isThere, now => (page.hasDarkStatusBarText = now), { immediate: true })
}

/** What the document is called while the page is on top. The innermost part that has a title counts. */
export function usePageTitle(title: () => string | undefined) {
  const page = inject(PAGE, undefined)
  watch(title, now => page && now && (page.title = now), { immediate: true })
}

/** Each time the screen comes to view: opened, uncovered, or back from another app. */
export function onPageShow(shown: () => void) {
  const { isVisible: isVisible } = usePage()
  onMounted(() => watch(isVisible, now => now && shown(), { immediate: true, flush: 'post' }))
}

/** Each time the screen is covered or left for another app, and when it closes. */
export function onPageHide(hidden: () => void) {
  const { isVisible: isOnView } = usePage()
  // at once: a page that closes has no later turn
  watch(isOnView, now => now || hidden(), { flush: 'sync' })
}

/** Timers that end with the screen; none starts after it. */
export function useTimers() {
  const ends = new Set<() => void>()
  let ended = false
  onScopeDispose(() => {
    ended = true
    ends.forEach(end => end())
  })
  const keep = (end: () => void) => {
    ends.add(end)
    return () => {
      ends.delete(end)
      end()
    }
  }
  return {
    after(ms: number, run: () => void) {
      if (ended) return () => {}
      const stop = keep(() => clearTimeout(timer))
      const timer = setTimeout(() => {
        stop()
        run()
      }, ms)
      return stop
    },
    every(ms: number, run: () => void) {
      if (ended) return () => {}
      const timer = setInterval(run, ms)
      return keep(() => clearInterval(timer))
    },
  }
}

/** "Done", then back: but only from the screen that said so. Nothing more is sent from it. */
export function useDelayedGoBack() {
  const { page } = usePage()
  const { after } = useTimers()
  return (ms: number, count = 1) => {
    page.isClosing = true
    return after(ms, () => getTopPage()?.id === page.id && goBack(count))
  }
}

/**
 * What stands over the pages closes when the user goes back. What belongs to a covered page is away until the
 * page comes back to view: the answer tells whether it shows.
 */
export function useCloseOnBack(show: Ref<boolean>) {
  const page = inject(PAGE, undefined)
  const isShown = computed(() => show.value && (!page || isInFront(page)))
  watch(isShown, (now, _, onCleanup) => now && onCleanup(registerOverlay(() => (show.value = false))), { immediate: true })
  return isShown
}
