import { computed, shallowRef, watch, type Ref } from 'vue'
import { getAddressDetail, getAddressList, type ShippingAddress } from '@/api/address'
import { getCouponsOrderPrice, loadPreOrderApi, postOrderComputed, type PreOrder, type PreOrderChoice, type PriceBreakdown } from '@/api/preOrder'
import { useLoad } from '@/utils/load/load'
import { showError } from '@/utils/screen/dialogs'
import { onPageHide, usePage } from '@/utils/screen/page'
import { RefusedError, SignInRequiredError, isAborted } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'

interface Checkout {
  preOrder: PreOrder
  choice: PreOrderChoice
  /** The price for exactly this choice. */
  price: PriceBreakdown
}

/**
 * A pre-order of the shop, with the buyer's choice of address, coupon, points and delivery. A new choice is shown at once,
 * and reverted if its price cannot be loaded.
 */
export function usePreOrder(preOrderNo: string, isFixed: Readonly<Ref<boolean>>) {
  const { page } = usePage()
  /** The new choice, until its price is loaded. */
  const wanted = shallowRef<PreOrderChoice>()
  let known: PreOrder | undefined

  const addresses = useLoad(
    async signal => {
      const { data } = await getAddressList({ page: 1, limit: 50 }, signal)
      return { data: data.list }
    },
    { immediate: false },
  )
  /** The selected address, if it is not on the first page of the list. */
  const further = shallowRef<ShippingAddress>()
  const find = (id?: Id) => [...(addresses.data ?? []), further.value].find(address => address && String(address.id) === String(id))
  async function findOrLoad(id: Id | undefined, signal: AbortSignal) {
    const known = find(id)
    if (known || !id || String(id) === '0') return known
    try {
      return (further.value = (await getAddressDetail(id, signal)).data)
    } catch (failure) {
      // the address was deleted
      if (!(failure instanceof RefusedError)) throw failure
      return undefined
    }
  }

  const coupons = useLoad(signal => getCouponsOrderPrice(preOrderNo, signal), { immediate: false })

  /** Loads the price of a choice. If the server rejects it because the coupon is no longer available, retries without the coupon and shows the error. */
  async function priceOf(choice: PreOrderChoice, signal: AbortSignal): Promise<Pick<Checkout, 'choice' | 'price'>> {
    try {
      return { choice, price: (await postOrderComputed({ ...choice, preOrderNo }, signal)).data }
    } catch (failure) {
      if (!choice.couponId || !(failure instanceof RefusedError)) throw failure
      await coupons.refetchInBackground()
      if (!coupons.data || coupons.data.some(({ id }) => id === choice.couponId)) throw failure
      const priced = await priceOf({ ...choice, couponId: 0 }, signal)
      showError(failure)
      return priced
    }
  }

  async function load(signal: AbortSignal): Promise<{ data: Checkout }> {
    known ??= (await Promise.all([loadPreOrderApi(preOrderNo, signal), addresses.refetchInBackground()]))[0].data
    const preOrder = known
    const { addressId: own = 0, userIntegral, ...price } = preOrder.orderInfoVo
    const chosen = wanted.value ?? checkout.data?.choice
    const likely = () => addresses.data?.find(({ isDefault }, _, { length }) => isDefault || length === 1)
    const address = chosen ? await findOrLoad(chosen.addressId, signal) : ((await findOrLoad(page.query.addressId, signal)) ?? (await findOrLoad(own, signal)) ?? likely())
    const choice = { couponId: 0, useIntegral: false, shippingType: 1 as const, ...chosen, addressId: address?.id ?? chosen?.addressId ?? own }
    const asItCame = { preOrder, choice: { ...choice, addressId: own }, price: { ...price, surplusIntegral: userIntegral } }
    if (!chosen && String(choice.addressId) === String(own)) return { data: asItCame }
    try {
      return { data: { preOrder, ...(await priceOf(choice, signal)) } }
    } catch (failure) {
      // after a change by the buyer, the previous choice is restored; on first loading there is none, so the server's own is shown
      if (chosen || isAborted(failure) || failure instanceof SignInRequiredError) throw failure
      showError(failure)
      return { data: asItCame }
    }
  }
  const checkout = useLoad(load, { refetchOnShow: () => !isFixed.value, keepDataWhenRefused: true })
  watch(
    () => checkout.state.loading,
    isLoading => isLoading || (wanted.value = undefined),
    { flush: 'sync' },
  )

  const choice = computed(() => wanted.value ?? checkout.data?.choice)
  function choose(change: Partial<PreOrderChoice>) {
    if (!choice.value || isFixed.value) return
    wanted.value = { ...choice.value, ...change }
    void checkout.refetch()
  }

  // the address list returns the selected address in the query
  watch(
    () => page.query,
    ({ addressId }) => addressId && choose({ addressId }),
  )
  // the balance, prices and addresses may change while the page is hidden
  onPageHide(() => (known = undefined))

  return { checkout, choice, choose, addresses, address: computed(() => find(choice.value?.addressId)), coupons, isPricing: computed(() => Boolean(wanted.value)) }
}
