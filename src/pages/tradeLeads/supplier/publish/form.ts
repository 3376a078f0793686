import type { TradeProductRequest } from '@/api/trade'
import { t } from '@/locale/translator'
import { validateTradePhotos } from '@/services/trade/photos'
import { getInitialPrice, validatePrice, toPriceRequest } from '@/services/trade/price'
import type { FormErrors } from '@/utils/form/validation'
import type { Uploads } from '@/utils/form/uploads'
import { validateAmount, parseAmount } from '@/utils/text/amount'

/** Minimum number of photos in `sliderImages` and in `detailImages`. */
const MIN_GALLERY_PHOTOS = 3

export const getInitialValues = () => ({
  name: '',
  minOrder: '',
  /** Key of a unit, such as "kg". */
  unit: '',
  price: getInitialPrice(),
  /** The country of origin. */
  countryCode: '',
  /** Code and name of the category. */
  category: undefined as { code: number; name: string } | undefined,
  description: '',
  certTypes: [] as string[],
  customization: '',
  patentTypes: [] as string[],
})
export type ProductForm = ReturnType<typeof getInitialValues>
export type ProductPhotoUploads = Record<'mainImage' | 'sliderImages' | 'detailImages', Uploads>

export const validateForm = (
  { name, minOrder, unit, price, countryCode, category }: ProductForm,
  { mainImage, sliderImages, detailImages }: ProductPhotoUploads,
) =>
  ({
    mainImage: mainImage.pictures.length ? validateTradePhotos(mainImage) : t('supplierPub.mainImageRequire'),
    sliderImages:
      sliderImages.pictures.length < MIN_GALLERY_PHOTOS
        ? t('supplierPub.sliderImagesRequired')
        : validateTradePhotos(sliderImages),
    detailImages:
      detailImages.pictures.length < MIN_GALLERY_PHOTOS
        ? t('supplierPub.detailImagesRequired')
        : validateTradePhotos(detailImages),
    name: !name.trim() && t('supplierPub.productNameRequired'),
    minOrder: minOrder.trim() ? validateAmount(minOrder) : t('supplierPub.minOrderRequired'),
    unit: !unit && t('supplierPub.unitRequired'),
    price: validatePrice(price),
    countryCode: !countryCode && t('supplierPub.countryCodeRequired'),
    category: !category && t('supplierPub.cateIdRequired'),
  }) satisfies FormErrors

/** Returns the request body. The photos must be uploaded before. */
export const toRequest = (
  { minOrder, price, category, ...form }: ProductForm,
  { mainImage, sliderImages, detailImages }: ProductPhotoUploads,
): TradeProductRequest => ({
  ...form,
  ...toPriceRequest(price),
  minOrder: Number(parseAmount(minOrder)),
  cateId: category!.code,
  mainImage: mainImage.urls[0]!,
  sliderImages: sliderImages.urls,
  detailImages: detailImages.urls,
  productVideo: '',
})
