import { countryChoice } from '@/api/country'
import type { ProductRequest } from '@/api/trade'
import { t } from '@/locale/translator'
import { validatePhotos } from '@/services/trade/photos'
import { createPriceInput, validatePrice, toPriceRequest } from '@/services/trade/price'
import type { FormErrors } from '@/utils/form/validation'
import type { Uploads } from '@/utils/form/uploads'
import { readRecord } from '@/utils/storage/cache'
import { validateAmount, parseAmount } from '@/utils/text/amount'

/** Minimum number of photos. */
const MIN_PHOTOS = 3

export const freshProduct = () => ({
  name: '',
  minOrder: '',
  /** A key of the trade units. */
  unit: '',
  price: createPriceInput(),
  countryCode: readRecord('companyCountry', countryChoice)?.code ?? '',
  /** Code and name of the category. */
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
    mainImage: mainImage.pictures.length ? validatePhotos(mainImage) : t('supplierPub.mainImageRequire'),
    sliderImages: sliderImages.pictures.length < MIN_PHOTOS ? t('supplierPub.sliderImagesRequired') : validatePhotos(sliderImages),
    detailImages: detailImages.pictures.length < MIN_PHOTOS ? t('supplierPub.detailImagesRequired') : validatePhotos(detailImages),
    name: !name.trim() && t('supplierPub.productNameRequired'),
    minOrder: minOrder.trim() ? validateAmount(minOrder) : t('supplierPub.minOrderRequired'),
    unit: !unit && t('supplierPub.unitRequired'),
    price: validatePrice(price),
    countryCode: !countryCode && t('supplierPub.countryCodeRequired'),
    category: !category && t('supplierPub.cateIdRequired'),
  }) satisfies FormErrors

export const productOf = ({ minOrder, price, category, ...form }: ProductForm, { mainImage, sliderImages, detailImages }: ProductPhotos): ProductRequest => ({
  ...form,
  ...toPriceRequest(price),
  minOrder: Number(parseAmount(minOrder)),
  cateId: category!.code,
  mainImage: mainImage.urls[0]!,
  sliderImages: sliderImages.urls,
  detailImages: detailImages.urls,
  productVideo: '',
})
