import { computed, shallowRef, watch, type Ref } from 'vue'
import { getAddressDetail, getAddressList, type ShippingAddress } from '@/api/address'
import {
  getCouponsOrderPrice,
  loadPreOrderApi,
  postOrderComputed,
  type PreOrder,
  type CheckoutChoices,
  type PriceBreakdown,
} from '@/api/preOrder'
import { t } from '@/locale/translator'
import { useLoad } from '@/utils/load/load'
import { showError } from '@/utils/screen/dialogs'
import { onPageHide, usePage } from '@/utils/screen/page'
import { RefusedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'

/** A pre-order with the buyer's choice, and the price for exactly this choice. */
interface Checkout {
  preOrder: PreOrder
  choice: CheckoutChoices
  price: PriceBreakdown
}

/** Returns all of an address that is shown, to compare it. */
export const toAddressText = ({ realName, phone, province, city, district, detail }: ShippingAddress) =>
  [realName, phone, province, city, district, detail].filter(Boolean).join('\n')

/**
 * Loads a pre-order (the products that the user is about to order) with the buyer's choice of address, coupon, points
 * and delivery. After `changeChoice`, the new choice is shown at once, and reverted if its price cannot be loaded.
 */
export function usePreOrder(preOrderNo: string, isOrderPlaced: Readonly<Ref<boolean>>) {
  const { page, isVisible } = usePage()
  /** The changed choice while its price is being loaded. */
  const pendingChoice = shallowRef<CheckoutChoices>()
  let cachedPreOrder: PreOrder | undefined

  const addresses = useLoad(
    async signal => {
      const { data } = await getAddressList({ page: 1, limit: 50 }, signal)
      return { data: data.list }
    },
    { immediate: false },
  )
  /** The last address that was loaded by its id: it is not on the first page of the list, or newer than there. */
  const loadedAddress = shallowRef<ShippingAddress>()
  const findAddress = (id?: Id) =>
    [loadedAddress.value, ...(addresses.data ?? [])].find(address => address && String(address.id) === String(id))
  async function loadAddress(id: Id, signal?: AbortSignal) {
    try {
      return (await getAddressDetail(id, signal)).data
    } catch (error) {
      // the server refuses if the address was deleted
      if (!(error instanceof RefusedError)) throw error
      return undefined
    }
  }
  async function findOrLoadAddress(id: Id | undefined, signal: AbortSignal) {
    const address = findAddress(id)
    if (address || !id || String(id) === '0') return address
    return (loadedAddress.value = await loadAddress(id, signal))
  }

  const coupons = useLoad(signal => getCouponsOrderPrice(preOrderNo, signal), { immediate: false })

  /**
   * Loads the price for a choice. If its coupon is no longer available, shows the server's error and returns the price
   * without it.
   */
  async function loadPrice(choice: CheckoutChoices, signal: AbortSignal): Promise<Pick<Checkout, 'choice' | 'price'>> {
    try {
      return { choice, price: (await postOrderComputed({ ...choice, preOrderNo }, signal)).data }
    } catch (error) {
      if (!choice.couponId || !(error instanceof RefusedError)) throw error
      await coupons.refetchInBackground()
      if (!coupons.data || coupons.data.some(({ id }) => id === choice.couponId)) throw error
      const result = await loadPrice({ ...choice, couponId: 0 }, signal)
      showError(error)
      return result
    }
  }

  async function loadCheckout(signal: AbortSignal): Promise<{ data: Checkout }> {
    if (!cachedPreOrder) {
      cachedPreOrder = (await Promise.all([loadPreOrderApi(preOrderNo, signal), addresses.refetchInBackground()]))[0]
        .data
      loadedAddress.value = undefined
    }
    const preOrder = cachedPreOrder
    const { addressId: preOrderAddressId = 0, userIntegral, ...price } = preOrder.orderInfoVo
    const currentChoice = pendingChoice.value ?? checkout.data?.choice
    const findDefaultAddress = () => addresses.data?.find(({ isDefault }, _, { length }) => isDefault || length === 1)
    const address = currentChoice
      ? await findOrLoadAddress(currentChoice.addressId, signal)
      : ((await findOrLoadAddress(page.query.addressId, signal)) ??
        (await findOrLoadAddress(preOrderAddressId, signal)) ??
        findDefaultAddress())
    const choice = {
      couponId: 0,
      useIntegral: false,
      shippingType: 1 as const,
      ...currentChoice,
      addressId: address?.id ?? currentChoice?.addressId ?? preOrderAddressId,
    }
    const initialCheckout = {
      preOrder,
      choice: { ...choice, addressId: preOrderAddressId },
      price: { ...price, surplusIntegral: userIntegral },
    }
    if (!currentChoice && String(choice.addressId) === String(preOrderAddressId)) return { data: initialCheckout }
    try {
      return { data: { preOrder, ...(await loadPrice(choice, signal)) } }
    } catch (error) {
      // after a change, `useLoad` keeps the previous choice; on the first load there is none, so the pre-order is shown
      // as the server sent it
      if (currentChoice || !(error instanceof RefusedError)) throw error
      showError(error)
      return { data: initialCheckout }
    }
  }
  const checkout = useLoad(loadCheckout, { refetchOnShow: () => !isOrderPlaced.value })
  watch(
    () => checkout.state.loading,
    isLoading => isLoading || !isVisible.value || (pendingChoice.value = undefined),
    { flush: 'sync' },
  )
  // phones cut the requests of an app in the background: the choice stays until the user returns, and `refetch` tells them
  // if it has to be taken back, unlike the retry of `useLoad`
  watch(isVisible, now => now && pendingChoice.value && !checkout.state.loading && void checkout.refetch())

  const choice = computed(() => pendingChoice.value ?? checkout.data?.choice)
  function changeChoice(change: Partial<CheckoutChoices>) {
    if (!choice.value || isOrderPlaced.value) return
    pendingChoice.value = { ...choice.value, ...change }
    void checkout.refetch()
  }

  const address = computed(() => findAddress(choice.value?.addressId))
  /**
   * To be called before an order is created, because it is sent to the address that the server has. If this is no
   * longer the one on the screen, shows it and throws.
   */
  async function requireCurrentAddress() {
    const shownAddress = address.value
    if (!shownAddress || choice.value?.shippingType !== 1 || isOrderPlaced.value) return
    const isShown = (other?: ShippingAddress) => other && toAddressText(other) === toAddressText(shownAddress)
    const currentAddress = await loadAddress(shownAddress.id)
    if (isShown(currentAddress)) return
    // the shipping fee depends on the address
    cachedPreOrder = undefined
    await checkout.refetchInBackground()
    loadedAddress.value = currentAddress
    // an address that is still in the list was not deleted: the server has refused for another reason
    throw new RefusedError(t(isShown(address.value) ? 'commons.loadingFailed' : 'orderConfirm.addressChanged'))
  }

  // the page with the user's addresses returns the selected one in this page's query
  watch(
    () => page.query,
    ({ addressId }) => addressId && changeChoice({ addressId }),
  )
  // the balance, prices and addresses may change while the page is hidden
  onPageHide(() => (cachedPreOrder = undefined))

  return {
    checkout,
    choice,
    changeChoice,
    addresses,
    address,
    requireCurrentAddress,
    coupons,
    isPriceLoading: computed(() => Boolean(pendingChoice.value)),
  }
}
