import { reactive, ref, watch } from 'vue'
import { getScanList, type ScanRecord, type ScanStatus } from '@/api/scanner'
import { t } from '@/locale/translator'
import { deleteScan } from '@/services/scanner/deleteScan'
import { usePagedList } from '@/utils/load/pagedList'
import { showLoadingWhile, showModal, showToast } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { useTimers } from '@/utils/screen/page'
import { useSubmit } from '@/utils/form/submit'

const LIMIT = 10
/** Milliseconds to wait after the last keystroke before searching. */
const TYPING = 500

/** The user's scan history, with search, a status filter and deletion. */
export function useScanHistory() {
  const status = ref<ScanStatus | ''>('')
  const keyword = ref('')
  const question = (page: number) => ({ page, size: LIMIT, status: status.value, keyword: keyword.value.trim() })
  const list = usePagedList((page, signal) => getScanList(question(page), signal), { limit: LIMIT, key: ({ taskId }) => taskId, refetchOnShow: true })

  const { after } = useTimers()
  let stopTyping = () => {}
  watch(status, () => {
    stopTyping()
    void list.clearAndRefetch()
  })
  watch(keyword, () => {
    stopTyping()
    stopTyping = after(TYPING, () => void list.clearAndRefetch())
  })
  useEvent('scanDeleted', id => {
    const row = list.items.find(({ taskId, productId }) => taskId === id || productId === id)
    if (row) void list.removeOptimistically(row)
  })

  const { submit: remove } = useSubmit(async ({ taskId, originName }: ScanRecord) => {
    const name = originName.trim() || t('productscan.thisProduct')
    if (
      !(await showModal({ title: t('productscan.deleteConfirmTitle'), content: t('productscan.deleteConfirmContent', { name }), confirmText: t('commons.delete'), danger: true }))
    )
      return
    try {
      await showLoadingWhile(deleteScan(taskId), t('productscan.deleting'))
    } catch (failure) {
      // The scan may have been deleted on another device.
      void list.refetchInBackground()
      throw failure
    }
    showToast({ text: t('productscan.deleteSuccess'), icon: 'success', duration: 1500 })
  })

  return reactive({ list, status, keyword, remove })
}
