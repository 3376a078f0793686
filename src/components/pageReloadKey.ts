import { computed, ref, watch } from 'vue'
import { pages } from '@/config/pages'
import { translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { getTopPage, type OpenPage } from '@/utils/screen/pageStack'

/** Ties a page to the user and the language for which it was made. What this returns rises when its screen is to begin anew. */
export function usePageReloadKey(page: OpenPage) {
  const turn = ref(0)
  const isEntrance = pages[page.path].isAuthScreen

  const store = useAppStore()
  const user = computed(() => (store.isLogin ? String(store.uid) : undefined))
  page.user = user.value
  watch(user, now => {
    if (!now || now === page.user || isEntrance) return
    // what somebody typed before they signed in is theirs; all else was drawn for nobody, or for somebody else
    if (!page.dirtyForms.size || page.user) turn.value++
    page.user = now
  })

  const isOnTop = computed(() => getTopPage()?.id === page.id)
  let { locale } = translator
  watch([isOnTop, () => translator.locale], ([onTop, now], [wasOnTop]) => {
    if (!onTop || now === locale) return
    locale = now
    // on view, the app's texts change in place; what was covered has those of the server in the former language, too
    if (!wasOnTop && !page.dirtyForms.size && !isEntrance) turn.value++
  })
  return turn
}
