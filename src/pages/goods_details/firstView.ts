import type { ProductDetail, ProductRow } from '@/api/product'

/** A preview built from the product's list entry, shown until the full product is loaded. */
export function firstView(row?: Partial<ProductRow>): (ProductDetail & { product: NonNullable<ProductDetail['productInfo']> }) | undefined {
  if (!row?.id) return undefined
  const { id, storeName = '', image, price, vip_price: vipPrice, currency, sales, ficti, unitName } = row
  return { productAttr: [], productValue: {}, activityAllH5: [], product: { id, storeName, image, sliderImage: [], price, vipPrice, currency, sales, ficti, unitName } }
}
