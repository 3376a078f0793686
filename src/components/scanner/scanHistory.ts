import { reactive, ref, watch } from 'vue'
import { getScanList, type ScanRecord, type ScanStatus } from '@/api/scanner'
import { t } from '@/locale/translator'
import { deleteScan } from '@/services/scanner/deleteScan'
import { usePagedList } from '@/utils/load/pagedList'
import { useResultAnnouncement } from '@/utils/load/resultAnnouncement'
import { showLoadingWhile, showModal, showToast } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { useTimers } from '@/utils/screen/page'
import { useSubmit } from '@/utils/form/submit'

export const PAGE_SIZE = 10
/** Milliseconds to wait after the last keystroke before searching. */
const SEARCH_DELAY_MS = 500

/** The user's scan history, with search, a status filter and deletion. */
export function useScanHistory() {
  const status = ref<ScanStatus | ''>('')
  const keyword = ref('')
  const getQuery = (page: number) => ({ page, size: PAGE_SIZE, status: status.value, keyword: keyword.value.trim() })
  const list = usePagedList((page, signal) => getScanList(getQuery(page), signal), {
    limit: PAGE_SIZE,
    key: ({ taskId }) => taskId,
    refetchOnShow: true,
  })
  useResultAnnouncement(list, () => (keyword.value || status.value ? { title: t('collection.products') } : undefined))

  const { after } = useTimers()
  let cancelSearch = () => {}
  function selectStatus(newStatus: ScanStatus | '') {
    status.value = newStatus
    cancelSearch()
    void list.clearAndRefetch()
  }
  watch(keyword, () => {
    cancelSearch()
    cancelSearch = after(SEARCH_DELAY_MS, () => void list.clearAndRefetch())
  })
  useEvent('scanDeleted', id => {
    const row = list.items.find(({ taskId, productId }) => taskId === id || productId === id)
    if (row) void list.removeOptimistically(row)
  })

  const { submit: remove } = useSubmit(async ({ taskId, originName }: ScanRecord) => {
    const name = originName.trim() || t('productscan.thisProduct')
    if (
      !(await showModal({
        title: t('productscan.deleteConfirmTitle'),
        content: t('productscan.deleteConfirmContent', { name }),
        confirmText: t('commons.delete'),
        danger: true,
      }))
    )
      return
    await showLoadingWhile(deleteScan(taskId), t('productscan.deleting'))
    showToast({ text: t('productscan.deleteSuccess'), icon: 'success', duration: 1500 })
  })

  return reactive({ list, status, selectStatus, keyword, remove })
}
