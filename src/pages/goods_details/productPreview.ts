import type { ProductDetail, ProductRow } from '@/api/product'

/**
 * Converts a product from a list to the format of the product page, which shows it until the full product has loaded.
 */
export function toProductPreview(
  row?: Partial<ProductRow>,
): (ProductDetail & { product: NonNullable<ProductDetail['productInfo']> }) | undefined {
  if (!row?.id) return undefined
  const { id, storeName = '', image, price, vip_price: vipPrice, currency, sales, ficti, unitName } = row
  return {
    productAttr: [],
    productValue: {},
    activityAllH5: [],
    product: { id, storeName, image, sliderImage: [], price, vipPrice, currency, sales, ficti, unitName },
  }
}
