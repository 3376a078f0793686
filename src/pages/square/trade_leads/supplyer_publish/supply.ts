import type { SupplyLeadRequest } from '@/api/trade'
import type { KeysIn } from '@/locale/english'
import { t } from '@/locale/translator'
import { validatePhotos } from '@/services/trade/photos'
import { createPriceInput, validatePrice, toPriceRequest } from '@/services/trade/price'
import type { Uploads } from '@/utils/form/uploads'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { formatDayFromNow } from '@/utils/text/time'

/** The server identifies categories by their Chinese names. */
const CATEGORIES: Record<string, KeysIn<'supplyCategory'>> = { 食品: 'food', 饮料: 'drinks', 电子: 'electronics', 服饰: 'clothing', 机械: 'machinery' }
export const categories = () => Object.entries(CATEGORIES).map(([value, category]) => ({ value, title: t(`supplyCategory.${category}`) }))

export const CERTIFICATES = ['ISO', 'HACCP', 'Halal', 'CE', 'FDA']

export const freshSupply = () => ({ productName: '', description: '', quantity: '', unit: '', region: '', category: '', price: createPriceInput(), certTypes: [] as string[] })
export type Supply = ReturnType<typeof freshSupply>

/** Without a price, the price is negotiable. */
const isPriced = ({ min, max }: Supply['price']) => Boolean(min.trim() || max.trim())

export const faultsOf = ({ productName, quantity, unit, region, category, price }: Supply, photos: Uploads) => ({
  images: photos.pictures.length ? validatePhotos(photos) : t('supplierPub.imageRequired'),
  productName: !productName.trim() && t('supplierPub.productNameRequired'),
  quantity: quantity.trim() ? validateAmount(quantity) : t('supplierPub.minOrderRequired'),
  unit: !unit && t('supplierPub.unitRequired'),
  region: !region.trim() && t('supplierPub.regionRequired'),
  category: !category && t('supplierPub.cateIdRequired'),
  price: isPriced(price) ? validatePrice(price) : undefined,
})

/** Supplies expire after thirty days. */
export const expiryDate = () => formatDayFromNow(30)

export function requestOf({ quantity, price, ...form }: Supply, images: string[], expiryDate: string): SupplyLeadRequest {
  const priceRequest = toPriceRequest(isPriced(price) ? price : { ...price, type: 'negotiable' })
  return { type: 'SUPPLY', ...form, ...priceRequest, quantity: Number(parseAmount(quantity)), price: Number(priceRequest.minPrice), patentTypes: [], images, expiryDate }
}
