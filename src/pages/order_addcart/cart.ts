import { computed, reactive, ref } from 'vue'
import { cartDel, changeCartNum, getCartCounts, getCartList, type CartLine } from '@/api/cart'
import { $h } from '@/utils/text/exact'
import { useLoad } from '@/utils/load/load'
import { usePagedList } from '@/utils/load/pagedList'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showError } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'

const LIMIT = 20

/** Whether the cart contains more than the shop has in stock. */
export const isShort = ({ cartNum, stock }: CartLine) => stock !== undefined && cartNum > stock

/** The available lines of the cart, with their selection, quantities and total. */
export function useCart() {
  /** Pending quantity changes by line; they resolve to whether the server accepted them. */
  const changes = new Map<Id, Promise<boolean>>()
  const lines = usePagedList((_, signal) => keepPendingCounts(loadAllLines(signal)), { key: ({ id }) => id, refetchOnShow: true })
  const pieces = useLoad(signal => getCartCounts(true, 'sum', signal), { refetchOnShow: true, keepDataWhenRefused: true })

  /** Loads all pages, as the total requires every line. On first loading, lines are shown as they arrive. */
  async function loadAllLines(signal: AbortSignal) {
    const all = new Map<Id, CartLine>()
    for (let page = 1, previousSize = -1; all.size > previousSize; page++) {
      previousSize = all.size
      const { data } = await getCartList({ page, limit: LIMIT, isValid: true }, signal)
      for (const line of data.list) all.set(line.id, line)
      if ((data.receivedCount ?? 0) < LIMIT) break
      if (!lines.state.isLoaded) lines.items = [...lines.items, ...data.list.filter(({ id }) => !lines.items.some(known => known.id === id))]
    }
    return { data: { list: [...all.values()], totalPage: 1 } }
  }

  /** In this mode lines are selected to be removed or saved, not to be bought. */
  const isManaging = ref(false)
  /** The user's explicit selection; other lines are selected if they can be bought. */
  const ticks = reactive(new Map<Id, boolean>())
  const canTick = ({ attrStatus }: CartLine) => isManaging.value || Boolean(attrStatus)
  const isTicked = (line: CartLine) => canTick(line) && (ticks.get(line.id) ?? Boolean(line.attrStatus))
  const ticked = computed(() => lines.items.filter(isTicked))
  const isAllTicked = computed(() => ticked.value.length > 0 && ticked.value.length === lines.items.filter(canTick).length)

  const counts = useOptimisticValues<number>(async (id, count) => {
    await changeCartNum(id, count)
    void pieces.refetchInBackground()
  })
  /** Keeps the quantities that were still being changed when the list was requested, as the response may contain the old ones. */
  async function keepPendingCounts(answer: ReturnType<typeof loadAllLines>) {
    const sent = [...changes.keys()]
    const { data } = await answer
    return { data: { ...data, list: data.list.map(line => (sent.includes(line.id) ? { ...line, cartNum: counts.get(line.id, line.cartNum) } : line)) } }
  }

  return reactive({
    lines,
    pieces: computed(() => pieces.data?.count ?? (lines.state.isLoaded ? lines.items.reduce((sum, { cartNum }) => sum + cartNum, 0) : undefined)),
    renew() {
      // products may have been added to an empty cart, so show it as loading rather than empty
      if (!lines.items.length) lines.state.isLoaded = false
      return Promise.all([lines.refetchInBackground(), pieces.refetchInBackground()])
    },

    isManaging,
    manage(now: boolean) {
      isManaging.value = now
      // lines that need new options cannot be bought, so deselect them
      for (const { id, attrStatus } of lines.items) if (!now && !attrStatus) ticks.delete(id)
    },
    canTick,
    isTicked,
    ticked,
    isAllTicked,
    tick: (line: CartLine, now: boolean) => void ticks.set(line.id, now),
    tickAll(now: boolean) {
      for (const line of lines.items) if (canTick(line)) ticks.set(line.id, now)
    },
    total: computed(() => ticked.value.reduce((sum, { price, cartNum }) => $h.Add(sum, $h.Mul(price, cartNum)), 0)),

    /** Shows the new quantity at once, and restores the old one if the server rejects it. */
    setCount(line: CartLine, requestedCount: number) {
      const previousCount = line.cartNum
      const count = Math.max(1, Math.min(requestedCount, line.stock ?? requestedCount))
      lines.change(line, { cartNum: count })
      const change = counts.set(line.id, count, previousCount).then(
        () => true,
        error => {
          lines.change(line, { cartNum: counts.get(line.id, previousCount) })
          showError(error)
          return false
        },
      )
      changes.set(line.id, change)
      void change.then(() => changes.get(line.id) === change && changes.delete(line.id))
    },
    /** Waits for pending quantity changes. Returns whether the server accepted all of them. */
    settled: async () => !(await Promise.all(changes.values())).includes(false),

    async remove(gone: readonly CartLine[]) {
      await cartDel(gone.map(({ id }) => id))
      for (const line of gone) void lines.removeOptimistically(line)
      void pieces.refetchInBackground()
    },
  })
}
