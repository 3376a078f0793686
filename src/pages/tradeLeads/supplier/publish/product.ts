import { countryChoice } from '@/api/country'
import type { ProductRequest } from '@/api/trade'
import { t } from '@/locale/translator'
import { photosFault } from '@/services/trade/photos'
import { freshPrice, priceFault, sentPrice } from '@/services/trade/price'
import type { Faults } from '@/utils/form/faults'
import type { Uploads } from '@/utils/form/uploads'
import { readRecord } from '@/utils/storage/cache'
import { amountFault, amountIn } from '@/utils/text/amount'

/** Fewer photos do not show a product. */
const FEWEST = 3

export const freshProduct = () => ({
  name: '',
  minOrder: '',
  /** A key of the trade units. */
  unit: '',
  price: freshPrice(),
  countryCode: readRecord('companyCountry', countryChoice)?.code ?? '',
  /** Its place in the tree of categories, and its name. */
  category: undefined as { code: number; name: string } | undefined,
  description: '',
  certTypes: [] as string[],
  customization: '',
  patentTypes: [] as string[],
})
export type ProductForm = ReturnType<typeof freshProduct>
export type ProductPhotos = Record<'mainImage' | 'sliderImages' | 'detailImages', Uploads>

export const faultsOf = ({ name, minOrder, unit, price, countryCode, category }: ProductForm, { mainImage, sliderImages, detailImages }: ProductPhotos) =>
  ({
    mainImage: mainImage.pictures.length ? photosFault(mainImage) : t('supplierPub.mainImageRequire'),
    sliderImages: sliderImages.pictures.length < FEWEST ? t('supplierPub.sliderImagesRequired') : photosFault(sliderImages),
    detailImages: detailImages.pictures.length < FEWEST ? t('supplierPub.detailImagesRequired') : photosFault(detailImages),
    name: !name.trim() && t('supplierPub.productNameRequired'),
    minOrder: minOrder.trim() ? amountFault(minOrder) : t('supplierPub.minOrderRequired'),
    unit: !unit && t('supplierPub.unitRequired'),
    price: priceFault(price),
    countryCode: !countryCode && t('supplierPub.countryCodeRequired'),
    category: !category && t('supplierPub.cateIdRequired'),
  }) satisfies Faults

export const productOf = ({ minOrder, price, category, ...form }: ProductForm, { mainImage, sliderImages, detailImages }: ProductPhotos): ProductRequest => ({
  ...form,
  ...sentPrice(price),
  minOrder: Number(amountIn(minOrder)),
  cateId: category!.code,
  mainImage: mainImage.urls[0]!,
  sliderImages: sliderImages.urls,
  detailImages: detailImages.urls,
  productVideo: '',
})
