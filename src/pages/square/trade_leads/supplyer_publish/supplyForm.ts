import type { SupplyLeadRequest } from '@/api/trade'
import type { KeysInGroup } from '@/locale/english'
import { t } from '@/locale/translator'
import { validateTradePhotos } from '@/services/trade/photos'
import { getInitialPrice, validatePrice, toPriceRequest } from '@/services/trade/price'
import type { Uploads } from '@/utils/form/uploads'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { formatDayFromNow } from '@/utils/text/time'

/** The server identifies categories by their Chinese names. */
const CATEGORIES: Record<string, KeysInGroup<'supplyCategory'>> = {
  食品: 'food',
  饮料: 'drinks',
  电子: 'electronics',
  服饰: 'clothing',
  机械: 'machinery',
}
export const getCategoryChoices = () =>
  Object.entries(CATEGORIES).map(([value, category]) => ({ value, title: t(`supplyCategory.${category}`) }))

/** The certificates that can be selected, by the server's names. */
export const SUPPLY_CERTIFICATES = ['ISO', 'HACCP', 'Halal', 'CE', 'FDA']

export const getInitialValues = () => ({
  productName: '',
  description: '',
  quantity: '',
  unit: '',
  region: '',
  category: '',
  price: getInitialPrice(),
  certTypes: [] as string[],
})
export type SupplyForm = ReturnType<typeof getInitialValues>

/** Whether the user has entered a price. If not, the supply is published with a negotiable price. */
const hasPrice = ({ min, max }: SupplyForm['price']) => Boolean(min.trim() || max.trim())

export const validateForm = (
  { productName, quantity, unit, region, category, price }: SupplyForm,
  photos: Uploads,
) => ({
  photos: photos.pictures.length ? validateTradePhotos(photos) : t('supplierPub.imageRequired'),
  productName: !productName.trim() && t('supplierPub.productNameRequired'),
  quantity: quantity.trim() ? validateAmount(quantity) : t('supplierPub.minOrderRequired'),
  unit: !unit && t('supplierPub.unitRequired'),
  region: !region.trim() && t('supplierPub.regionRequired'),
  category: !category && t('supplierPub.cateIdRequired'),
  price: hasPrice(price) ? validatePrice(price) : undefined,
})

/** Returns the expiry date of a supply that is published today: it is listed for thirty days. */
export const getExpiryDate = () => formatDayFromNow(30)

export function toRequest(
  { quantity, price, ...form }: SupplyForm,
  images: string[],
  expiryDate: string,
): SupplyLeadRequest {
  const priceRequest = toPriceRequest(hasPrice(price) ? price : { ...price, type: 'negotiable' })
  return {
    type: 'SUPPLY',
    ...form,
    ...priceRequest,
    quantity: Number(parseAmount(quantity)),
    price: Number(priceRequest.minPrice),
    patentTypes: [],
    images,
    expiryDate,
  }
}
