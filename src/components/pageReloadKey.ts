import { computed, ref, watch } from 'vue'
import { pages } from '@/config/pages'
import { translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { getTopPage, type OpenPage } from '@/utils/screen/pageStack'

/** Returns a key that changes when the page's screen must be recreated, because the user or the language has changed. */
export function usePageReloadKey(page: OpenPage) {
  const reloadKey = ref(0)
  const isEntrance = pages[page.path].isAuthScreen

  const store = useAppStore()
  const user = computed(() => (store.isLogin ? String(store.uid) : undefined))
  page.user = user.value
  watch(user, now => {
    if (!now || now === page.user || isEntrance) return
    // keeps a form that was filled in before signing in; other content was loaded for another user or none
    if (!page.dirtyForms.size || page.user) reloadKey.value++
    page.user = now
  })

  const isOnTop = computed(() => getTopPage()?.id === page.id)
  let { locale } = translator
  watch([isOnTop, () => translator.locale], ([onTop, now], [wasOnTop]) => {
    if (!onTop || now === locale) return
    locale = now
    // a visible page updates its texts in place; a covered one may also contain server texts in the previous language
    if (!wasOnTop && !page.dirtyForms.size && !isEntrance) reloadKey.value++
  })
  return reloadKey
}
