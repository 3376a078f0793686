import { computed, ref, watch } from 'vue'
import { pages } from '@/config/pages'
import { useAppStore } from '@/store/app'
import type { OpenPage } from '@/utils/screen/pageStack'

/** Ties a page to the user who sees it. What this returns rises when its screen is to begin anew, for another one. */
export function usePageUser(page: OpenPage) {
  const store = useAppStore()
  const user = computed(() => (store.isLogin ? String(store.uid) : undefined))
  const turn = ref(0)
  page.user = user.value
  watch(user, now => {
    if (!now || now === page.user || pages[page.path].entrance) return
    // what somebody typed before they signed in is theirs; all else was drawn for nobody, or for somebody else
    if (!page.filledIn.size || page.user) turn.value++
    page.user = now
  })
  return turn
}
