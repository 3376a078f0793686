import { watch } from 'vue'
import { t } from '@/locale/translator'
import { announce } from '@/utils/screen/dialogs'
import { formatNumber } from '@/utils/text/numbers'
import type { PagedList } from './pagedList'

interface AnnouncementTexts {
  /** What was found, such as "Restaurants"; by default "Search Results". */
  title?: string
  emptyText?: string
}

/** Tells users of screen readers how many results a search has; "+" means that there are more. */
export function announceResultCount(
  count: number,
  { title = t('help.searchResults'), emptyText = t('help.noResults') }: AnnouncementTexts = {},
  hasMore = false,
) {
  announce(count ? `${title}: ${formatNumber(count)}${hasMore ? '+' : ''}` : emptyText)
}

/**
 * Announces the results of a list whenever its first page is loaded, for example after a search. Nothing is announced
 * while `getTexts` returns undefined.
 */
export function useResultAnnouncement(
  list: Pick<PagedList<unknown>, 'items' | 'state'>,
  getTexts: () => AnnouncementTexts | undefined,
) {
  watch(
    () => list.state.isLoaded,
    isLoaded => {
      const texts = getTexts()
      if (isLoaded && !list.state.errorMessage && texts)
        announceResultCount(list.items.length, texts, !list.state.ended)
    },
  )
}
