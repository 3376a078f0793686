import { computed, reactive, ref } from 'vue'
import { cartDel, changeCartNum, getCartCounts, getCartList, type CartLine } from '@/api/cart'
import { $h } from '@/utils/text/exact'
import { useLoad } from '@/utils/load/load'
import { usePagedList } from '@/utils/load/pagedList'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showError } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'

const LIMIT = 20

/** The shop has fewer of it than the cart: it cannot be ordered like that. */
export const isShort = ({ cartNum, stock }: CartLine) => stock !== undefined && cartNum > stock

/** The lines that can be bought: which are ticked, how many of each, and what they cost together. */
export function useCart() {
  /** Numbers on their way, by line: true once the server has agreed. */
  const changes = new Map<Id, Promise<boolean>>()
  const lines = usePagedList((_, signal) => answered(allLines(signal)), { key: ({ id }) => id, refetchOnShow: true })
  const pieces = useLoad(signal => getCartCounts(true, 'sum', signal), { refetchOnShow: true, keepDataWhenRefused: true })

  /** Everything that can be bought: one total needs all of it. What has come stands there meanwhile. */
  async function allLines(signal: AbortSignal) {
    const all = new Map<Id, CartLine>()
    for (let page = 1, before = -1; all.size > before; page++) {
      before = all.size
      const { data } = await getCartList({ page, limit: LIMIT, isValid: true }, signal)
      for (const line of data.list) all.set(line.id, line)
      if ((data.receivedCount ?? 0) < LIMIT) break
      if (!lines.state.isLoaded) lines.items = [...lines.items, ...data.list.filter(({ id }) => !lines.items.some(known => known.id === id))]
    }
    return { data: { list: [...all.values()], totalPage: 1 } }
  }

  /** Lines are ticked to be put away, not to be bought. */
  const isManaging = ref(false)
  /** What the user ticked or left out; all else is ticked when it can be bought. */
  const ticks = reactive(new Map<Id, boolean>())
  const canTick = ({ attrStatus }: CartLine) => isManaging.value || Boolean(attrStatus)
  const isTicked = (line: CartLine) => canTick(line) && (ticks.get(line.id) ?? Boolean(line.attrStatus))
  const ticked = computed(() => lines.items.filter(isTicked))
  const isAllTicked = computed(() => ticked.value.length > 0 && ticked.value.length === lines.items.filter(canTick).length)

  const counts = useOptimisticValues<number>(async (id, wanted) => {
    await changeCartNum(id, wanted)
    void pieces.refetchInBackground()
  })
  /** The server may have answered before it heard them. */
  async function answered(answer: ReturnType<typeof allLines>) {
    const sent = [...changes.keys()]
    const { data } = await answer
    return { data: { ...data, list: data.list.map(line => (sent.includes(line.id) ? { ...line, cartNum: counts.get(line.id, line.cartNum) } : line)) } }
  }

  return reactive({
    lines,
    pieces: computed(() => pieces.data?.count ?? (lines.state.isLoaded ? lines.items.reduce((sum, { cartNum }) => sum + cartNum, 0) : undefined)),
    renew() {
      // an empty cart may have been filled meanwhile: it is called empty once the server says so again
      if (!lines.items.length) lines.state.isLoaded = false
      return Promise.all([lines.refetchInBackground(), pieces.refetchInBackground()])
    },

    isManaging,
    manage(now: boolean) {
      isManaging.value = now
      // what is to be chosen again cannot stay ticked for buying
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

    /** Shows the new number at once, and the old one again when the server refuses. */
    setCount(line: CartLine, wanted: number) {
      const before = line.cartNum
      const count = Math.max(1, Math.min(wanted, line.stock ?? wanted))
      lines.change(line, { cartNum: count })
      const change = counts.set(line.id, count, before).then(
        () => true,
        failure => {
          lines.change(line, { cartNum: counts.get(line.id, before) })
          showError(failure)
          return false
        },
      )
      changes.set(line.id, change)
      void change.then(() => changes.get(line.id) === change && changes.delete(line.id))
    },
    /** Whether the server has every number that is on view. */
    settled: async () => !(await Promise.all(changes.values())).includes(false),

    async remove(gone: readonly CartLine[]) {
      await cartDel(gone.map(({ id }) => id))
      for (const line of gone) void lines.removeOptimistically(line)
      void pieces.refetchInBackground()
    },
  })
}
