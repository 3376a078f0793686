import { computed, reactive, ref } from 'vue'
import { cartDel, changeCartNum, getCartCounts, getCartList, type CartLine } from '@/api/cart'
import { $h } from '@/utils/text/exact'
import { useLoad } from '@/utils/load/load'
import { usePagedList } from '@/utils/load/pagedList'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showError } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'

const PAGE_SIZE = 20

/** Whether the quantity in the cart is higher than the shop's stock. */
export const hasInsufficientStock = ({ cartNum, stock }: CartLine) => stock !== undefined && cartNum > stock

/**
 * The cart lines whose products are still for sale, although the chosen variant may be sold out, with their selection,
 * quantities and total price.
 */
export function useCart() {
  /** Pending quantity changes by line id. Each promise resolves to whether the server accepted the change. */
  const pendingChanges = new Map<Id, Promise<boolean>>()
  const lines = usePagedList((_, signal) => keepPendingQuantities(loadAllLines(signal)), {
    key: ({ id }) => id,
    refetchOnShow: true,
  })
  const loadedPieceCount = useLoad(signal => getCartCounts(true, 'sum', signal), { refetchOnShow: true })

  /**
   * Loads all pages, because the total price requires every line. The first time, each page is shown as soon as it has
   * loaded.
   */
  async function loadAllLines(signal: AbortSignal) {
    const allLines = new Map<Id, CartLine>()
    for (let page = 1, previousSize = -1; allLines.size > previousSize; page++) {
      previousSize = allLines.size
      const { data } = await getCartList({ page, limit: PAGE_SIZE, isValid: true }, signal)
      for (const line of data.list) allLines.set(line.id, line)
      if ((data.receivedCount ?? 0) < PAGE_SIZE) break
      if (!lines.state.isLoaded)
        lines.items = [...lines.items, ...data.list.filter(({ id }) => !lines.items.some(line => line.id === id))]
    }
    return { data: { list: [...allLines.values()], totalPage: 1 } }
  }

  /** Whether lines are selected to remove them or add them to the favourites, not to buy them. */
  const isManaging = ref(false)
  /** The lines that the user has selected or deselected to buy them. All others are selected if they can be bought. */
  const selectionsToBuy = new Map<Id, boolean>()
  /** The selections on view. While managing, a copy, so that those to buy are restored afterwards. */
  const selections = ref(selectionsToBuy)
  const canSelect = ({ attrStatus }: CartLine) => isManaging.value || Boolean(attrStatus)
  const isSelected = (line: CartLine) => canSelect(line) && (selections.value.get(line.id) ?? Boolean(line.attrStatus))
  const selectedLines = computed(() => lines.items.filter(isSelected))
  const isAllSelected = computed(
    () => selectedLines.value.length > 0 && selectedLines.value.length === lines.items.filter(canSelect).length,
  )

  const quantities = useOptimisticValues<number>(async (id, quantity) => {
    await changeCartNum(id, quantity)
    void loadedPieceCount.refetchInBackground()
  })
  /**
   * Keeps the quantities that were still being changed when the list was requested, because the response may contain
   * the old ones.
   */
  async function keepPendingQuantities(response: ReturnType<typeof loadAllLines>) {
    const pendingIds = [...pendingChanges.keys()]
    const { data } = await response
    return {
      data: {
        ...data,
        list: data.list.map(line =>
          pendingIds.includes(line.id) ? { ...line, cartNum: quantities.get(line.id, line.cartNum) } : line,
        ),
      },
    }
  }

  return reactive({
    lines,
    pieceCount: computed(
      () =>
        loadedPieceCount.data?.count ??
        (lines.state.isLoaded ? lines.items.reduce((sum, { cartNum }) => sum + cartNum, 0) : undefined),
    ),
    refetch: () => Promise.all([lines.refetchInBackground(), loadedPieceCount.refetchInBackground()]),

    isManaging,
    setManaging(value: boolean) {
      isManaging.value = value
      selections.value = value ? new Map(selectionsToBuy) : selectionsToBuy
    },
    canSelect,
    isSelected,
    selectedLines,
    isAllSelected,
    setSelected: (line: CartLine, value: boolean) => void selections.value.set(line.id, value),
    setAllSelected(value: boolean) {
      for (const line of lines.items) if (canSelect(line)) selections.value.set(line.id, value)
    },
    total: computed(() =>
      selectedLines.value.reduce((sum, { price, cartNum }) => $h.Add(sum, $h.Mul(price, cartNum)), 0),
    ),

    /** Shows the new quantity at once, and restores the old one if the server rejects it. */
    setQuantity(line: CartLine, requestedQuantity: number) {
      const previousQuantity = line.cartNum
      const quantity = Math.max(1, Math.min(requestedQuantity, line.stock ?? requestedQuantity))
      lines.change(line, { cartNum: quantity })
      const change = quantities.set(line.id, quantity, previousQuantity).then(
        () => true,
        error => {
          lines.change(line, { cartNum: quantities.get(line.id, previousQuantity) })
          showError(error)
          return false
        },
      )
      pendingChanges.set(line.id, change)
      void change.then(() => pendingChanges.get(line.id) === change && pendingChanges.delete(line.id))
    },
    /** Waits for pending quantity changes. Returns whether the server accepted all of them. */
    waitForQuantityChanges: async () => !(await Promise.all(pendingChanges.values())).includes(false),

    async remove(removedLines: readonly CartLine[]) {
      await cartDel(removedLines.map(({ id }) => id))
      for (const line of removedLines) void lines.removeOptimistically(line)
      void loadedPieceCount.refetchInBackground()
    },
  })
}
