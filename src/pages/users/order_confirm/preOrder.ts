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
  const pendingChoice = shallowRef<PreOrderChoice>()
  let cachedPreOrder: PreOrder | undefined

  const addresses = useLoad(
    async signal => {
      const { data } = await getAddressList({ page: 1, limit: 50 }, signal)
      return { data: data.list }
    },
    { immediate: false },
  )
  /** The selected address, if it is not on the first page of the list. */
  const loadedAddress = shallowRef<ShippingAddress>()
  const findAddress = (id?: Id) => [...(addresses.data ?? []), loadedAddress.value].find(address => address && String(address.id) === String(id))
  async function findOrLoad(id: Id | undefined, signal: AbortSignal) {
    const address = findAddress(id)
    if (address || !id || String(id) === '0') return address
    try {
      return (loadedAddress.value = (await getAddressDetail(id, signal)).data)
    } catch (error) {
      // the address was deleted
      if (!(error instanceof RefusedError)) throw error
      return undefined
    }
  }

  const coupons = useLoad(signal => getCouponsOrderPrice(preOrderNo, signal), { immediate: false })

  /** Loads the price of a choice. If the server rejects it because the coupon is no longer available, retries without the coupon and shows the error. */
  async function loadPrice(choice: PreOrderChoice, signal: AbortSignal): Promise<Pick<Checkout, 'choice' | 'price'>> {
    try {
      return { choice, price: (await postOrderComputed({ ...choice, preOrderNo }, signal)).data }
    } catch (error) {
      if (!choice.couponId || !(error instanceof RefusedError)) throw error
      await coupons.refetchInBackground()
      if (!coupons.data || coupons.data.some(({ id }) => id === choice.couponId)) throw error
      const priced = await loadPrice({ ...choice, couponId: 0 }, signal)
      showError(error)
      return priced
    }
  }

  async function load(signal: AbortSignal): Promise<{ data: Checkout }> {
    cachedPreOrder ??= (await Promise.all([loadPreOrderApi(preOrderNo, signal), addresses.refetchInBackground()]))[0].data
    const preOrder = cachedPreOrder
    const { addressId: preOrderAddressId = 0, userIntegral, ...price } = preOrder.orderInfoVo
    const chosen = pendingChoice.value ?? checkout.data?.choice
    const findDefaultAddress = () => addresses.data?.find(({ isDefault }, _, { length }) => isDefault || length === 1)
    const address = chosen
      ? await findOrLoad(chosen.addressId, signal)
      : ((await findOrLoad(page.query.addressId, signal)) ?? (await findOrLoad(preOrderAddressId, signal)) ?? findDefaultAddress())
    const choice = { couponId: 0, useIntegral: false, shippingType: 1 as const, ...chosen, addressId: address?.id ?? chosen?.addressId ?? preOrderAddressId }
    const initialCheckout = { preOrder, choice: { ...choice, addressId: preOrderAddressId }, price: { ...price, surplusIntegral: userIntegral } }
    if (!chosen && String(choice.addressId) === String(preOrderAddressId)) return { data: initialCheckout }
    try {
      return { data: { preOrder, ...(await loadPrice(choice, signal)) } }
    } catch (error) {
      // after a change by the buyer, the previous choice is restored; on first loading there is none, so the server's own is shown
      if (chosen || isAborted(error) || error instanceof SignInRequiredError) throw error
      showError(error)
      return { data: initialCheckout }
    }
  }
  const checkout = useLoad(load, { refetchOnShow: () => !isFixed.value, keepDataWhenRefused: true })
  watch(
    () => checkout.state.loading,
    isLoading => isLoading || (pendingChoice.value = undefined),
    { flush: 'sync' },
  )

  const choice = computed(() => pendingChoice.value ?? checkout.data?.choice)
  function choose(change: Partial<PreOrderChoice>) {
    if (!choice.value || isFixed.value) return
    pendingChoice.value = { ...choice.value, ...change }
    void checkout.refetch()
  }

  // the address list returns the selected address in the query
  watch(
    () => page.query,
    ({ addressId }) => addressId && choose({ addressId }),
  )
  // the balance, prices and addresses may change while the page is hidden
  onPageHide(() => (cachedPreOrder = undefined))

  return { checkout, choice, choose, addresses, address: computed(() => findAddress(choice.value?.addressId)), coupons, isPricing: computed(() => Boolean(pendingChoice.value)) }
}
