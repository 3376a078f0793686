import { computed, reactive, ref, watch } from 'vue'
import type { ProductAttribute, ProductVariant } from '@/api/product'
import type { Id } from '@/utils/server/read'
import type { ChoiceOption } from '../ChoiceChips.vue'

/**
 * A product with its options, and its variants by key: one value of each option, joined with commas, such as "Blue,L".
 */
export interface ProductWithVariants {
  product: {
    id: Id
    storeName: string
    image?: string
    price?: string
    currency?: string
    stock?: number
    quota?: number
  }
  attributes: readonly ProductAttribute[]
  variants: Readonly<Record<string, ProductVariant>>
}

type Availability = Pick<ProductVariant, 'quota'> & { stock?: number }
/**
 * A function that returns how many pieces of a variant can be bought, for example the lower of its stock and a limit
 * per order. `undefined` counts as 0.
 */
export type MaxQuantityRule = (variant: Availability) => number | undefined

const getVariantKey = (values: readonly string[]) => values.join(',')

/** Formats comma-separated option values for display: "Blue,L" becomes "Blue · L". */
export const formatOptionValues = (key = '') => key.split(',').filter(Boolean).join(' · ')

/** Returns the option values of the variant with this id, or else of the first one that can be bought. */
function findInitialValues(
  { attributes, variants }: ProductWithVariants,
  getMaxQuantity: MaxQuantityRule,
  variantId?: string,
) {
  const rows = Object.entries(variants)
  const [key = ''] =
    rows.find(([, { id }]) => String(id) === variantId) ??
    rows.find(([, variant]) => (getMaxQuantity(variant) ?? 0) > 0) ??
    []
  const values = key.split(',')
  return attributes.map((_, index) => values[index] ?? '')
}

/**
 * Finds the option on which the variants' pictures depend, such as the colour. Returns its index and the picture for
 * each of its values.
 */
function getPicturesByValue({ attributes, variants }: ProductWithVariants) {
  const rows = Object.entries(variants).map(([key, { image }]) => ({ values: key.split(','), image }))
  for (const index of attributes.keys()) {
    const pictures = new Map<string, string>()
    const isConsistent = rows.every(({ values, image }) => {
      const knownPicture = pictures.get(values[index]!)
      if (image && !knownPicture) pictures.set(values[index]!, image)
      return image && (!knownPicture || knownPicture === image)
    })
    if (isConsistent && new Set(pictures.values()).size > 1) return { index, pictures }
  }
  return undefined
}

export type VariantSelection = ReturnType<typeof useVariantSelection>

/**
 * The variant and quantity that the user has selected in a `VariantSheet`. `getMaxQuantity` limits the quantity; by
 * default, to the stock. `initial` is a selection to begin with: the variant's id, and the quantity.
 */
export function useVariantSelection(
  offer: () => ProductWithVariants | undefined,
  getMaxQuantity: MaxQuantityRule = ({ stock }) => stock,
  initial: { variant?: string; count?: string } = {},
) {
  const currentOffer = computed(offer)
  const selectedValues = ref<string[]>([])
  const wantedCount = ref(1)

  const key = computed(() => getVariantKey(selectedValues.value))
  const variant = computed(() =>
    currentOffer.value?.attributes.length ? currentOffer.value.variants[key.value] : undefined,
  )
  /**
   * The selected variant, with missing fields taken from the product. If the selected values are not sold in this
   * combination, the product with a stock of 0.
   */
  const selected = computed(() => {
    if (!currentOffer.value) return undefined
    const { product, attributes } = currentOffer.value
    const { id, ...variantFields } = variant.value ?? (attributes.length ? { ...product, stock: 0, quota: 0 } : product)
    return {
      ...product,
      ...variantFields,
      image: variantFields.image || product.image,
      price: variantFields.price || product.price,
      unique: id,
      stock: variantFields.stock ?? 0,
      maxCount: Math.max(0, Math.trunc(getMaxQuantity(variantFields) ?? 0)),
    }
  })

  // selects the first available variant of a new product; when the same product is reloaded, the selection is kept if
  // that variant still exists
  watch(
    currentOffer,
    (newOffer, previousOffer) => {
      if (
        !newOffer ||
        (newOffer.product.id === previousOffer?.product.id &&
          (!newOffer.attributes.length || newOffer.variants[key.value]))
      )
        return
      selectedValues.value = findInitialValues(newOffer, getMaxQuantity, initial.variant)
      const isInitialVariant = String(selected.value?.unique) === initial.variant
      wantedCount.value = (isInitialVariant && Number(initial.count)) || 1
    },
    { immediate: true },
  )

  const pictures = computed(() => currentOffer.value && getPicturesByValue(currentOffer.value))
  /**
   * The options with their values. A value is `soldOut` if it is not available together with the selected values of the
   * other options.
   */
  const choices = computed(() =>
    (currentOffer.value?.attributes ?? []).map(({ attrName, attrValues }, index) => ({
      name: attrName,
      chosen: selectedValues.value[index] ?? '',
      values: attrValues.map((value): ChoiceOption<string> => {
        const matchingVariant = currentOffer.value!.variants[getVariantKey(selectedValues.value.with(index, value))]
        const areOthersSelected = selectedValues.value.every((other, at) => other || at === index)
        return {
          value,
          title: value,
          picture: pictures.value?.index === index ? pictures.value.pictures.get(value) : undefined,
          soldOut: areOthersSelected && !(matchingVariant && (getMaxQuantity(matchingVariant) ?? 0) > 0),
        }
      }),
    })),
  )

  return reactive({
    selected,
    choices,
    /** The selected option values for display; an empty string if they are not sold in this combination. */
    selectedNames: computed(() => (variant.value ? formatOptionValues(key.value) : '')),
    /** The selected quantity: an integer between 1 and the maximum quantity. */
    count: computed(() =>
      Math.max(1, Math.min(Math.trunc(Number(wantedCount.value)) || 1, selected.value?.maxCount ?? 1)),
    ),
    setCount: (count: number) => void (wantedCount.value = count),
    canBuy: computed(() => (selected.value?.maxCount ?? 0) > 0),
    choose(index: number, value: string) {
      if (selectedValues.value[index] === value) return
      selectedValues.value = selectedValues.value.with(index, value)
      wantedCount.value = 1
    },
  })
}
