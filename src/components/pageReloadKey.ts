import { computed, ref, watch } from 'vue'
import { pages } from '@/config/pages'
import { translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { getTopPage, type OpenPage } from '@/utils/screen/pageStack'

/**
 * Returns a `key` for the screen of a page. It changes when the screen must be created anew, because another user has
 * signed in or the language has changed.
 */
export function usePageReloadKey(page: OpenPage) {
  const reloadKey = ref(0)
  const isAuthScreen = pages[page.path].isAuthScreen

  const store = useAppStore()
  const userId = computed(() => (store.isLogin ? String(store.uid) : undefined))
  page.user = userId.value
  watch(userId, newId => {
    if (!newId || newId === page.user || isAuthScreen) return
    // a form that a guest has filled in before signing in is kept; all other content was loaded for the previous user,
    // or for a guest
    if (page.user || !(page.dirtyForms.size || page.updatesAfterSignIn)) reloadKey.value++
    page.user = newId
  })

  const isOnTop = computed(() => getTopPage()?.id === page.id)
  let { locale } = translator
  watch([isOnTop, () => translator.locale], ([isNowOnTop, newLocale], [wasOnTop]) => {
    if (!isNowOnTop || newLocale === locale) return
    locale = newLocale
    // a visible page updates its texts by itself; a page that was covered may also show texts from the server in the
    // old language
    if (!wasOnTop && !page.dirtyForms.size && !isAuthScreen) reloadKey.value++
  })
  return reloadKey
}
