import { computed, reactive, ref, watch } from 'vue'
import type { ProductAttribute, ProductVariant } from '@/api/product'
import type { Id } from '@/utils/server/read'
import type { ChoiceOption } from '../ChoiceChips.vue'

/** A product with its options, and its variants by key: the selected values, joined with commas. */
export interface Offer {
  product: { id: Id; storeName: string; image?: string; price?: string; currency?: string; stock?: number; quota?: number }
  attributes: readonly ProductAttribute[]
  variants: Readonly<Record<string, ProductVariant>>
}

type Amounts = Pick<ProductVariant, 'quota'> & { stock?: number }
/** Returns the maximum quantity of a variant per buyer, such as the lowest of stock, quota and a limit per person. */
export type MaxQuantityRule = (of: Amounts) => number | undefined

const getVariantKey = (values: readonly string[]) => values.join(',')

/** Formats a variant key, or the comma-separated options of an order, for display. */
export const formatOptionNames = (key = '') => key.split(',').filter(Boolean).join(' · ')

/** Returns the values of the first variant that can be bought. JavaScript sorts integer-like keys before all others. */
function findFirstAvailable({ attributes, variants }: Offer, getMaxQuantity: MaxQuantityRule) {
  const [key = ''] = Object.entries(variants).find(([, variant]) => (getMaxQuantity(variant) ?? 0) > 0) ?? []
  const values = key.split(',')
  return attributes.map((_, index) => values[index] ?? '')
}

/** Returns the index of the attribute that determines the variants' pictures (such as the colour), with a picture for each of its values. */
function getPicturesByValue({ attributes, variants }: Offer) {
  const rows = Object.entries(variants).map(([key, { image }]) => ({ values: key.split(','), image }))
  for (const index of attributes.keys()) {
    const pictures = new Map<string, string>()
    const isConsistent = rows.every(({ values, image }) => {
      const known = pictures.get(values[index]!)
      if (image && !known) pictures.set(values[index]!, image)
      return image && (!known || known === image)
    })
    if (isConsistent && new Set(pictures.values()).size > 1) return { index, pictures }
  }
  return undefined
}

export type Variants = ReturnType<typeof useVariants>

/** The selected variant and quantity, shared by `VariantSheet` and the page that opens it. */
export function useVariants(offer: () => Offer | undefined, getMaxQuantity: MaxQuantityRule = ({ stock }) => stock) {
  const currentOffer = computed(offer)
  const chosen = ref<string[]>([])
  const wantedCount = ref(1)

  const key = computed(() => getVariantKey(chosen.value))
  const variant = computed(() => (currentOffer.value?.attributes.length ? currentOffer.value.variants[key.value] : undefined))
  /** The selected variant with the product's data as fallback. */
  const selected = computed(() => {
    if (!currentOffer.value) return undefined
    const { product, attributes } = currentOffer.value
    const { id, ...of } = variant.value ?? (attributes.length ? { ...product, stock: 0, quota: 0 } : product)
    return {
      ...product,
      ...of,
      image: of.image || product.image,
      price: of.price || product.price,
      unique: id,
      stock: of.stock ?? 0,
      maxCount: Math.max(0, Math.trunc(getMaxQuantity(of) ?? 0)),
    }
  })

  // Keeps the selection when the same product is reloaded.
  watch(
    currentOffer,
    (now, before) => {
      if (!now || (now.product.id === before?.product.id && (!now.attributes.length || now.variants[key.value]))) return
      chosen.value = findFirstAvailable(now, getMaxQuantity)
      wantedCount.value = 1
    },
    { immediate: true },
  )

  const pictures = computed(() => currentOffer.value && getPicturesByValue(currentOffer.value))
  /** The values of each attribute; `soldOut` if they are not available with the other selected values. */
  const choices = computed(() =>
    (currentOffer.value?.attributes ?? []).map(({ attrName, attrValues }, index) => ({
      name: attrName,
      chosen: chosen.value[index] ?? '',
      values: attrValues.map((value): ChoiceOption<string> => {
        const found = currentOffer.value!.variants[getVariantKey(chosen.value.with(index, value))]
        const isOpen = chosen.value.every((other, at) => other || at === index)
        return {
          value,
          title: value,
          picture: pictures.value?.index === index ? pictures.value.pictures.get(value) : undefined,
          soldOut: isOpen && !(found && (getMaxQuantity(found) ?? 0) > 0),
        }
      }),
    })),
  )

  return reactive({
    selected,
    choices,
    /** The selected values for display; empty if they do not form a variant. */
    selectedNames: computed(() => (variant.value ? formatOptionNames(key.value) : '')),
    /** An integer between 1 and the maximum quantity. */
    count: computed(() => Math.max(1, Math.min(Math.trunc(Number(wantedCount.value)) || 1, selected.value?.maxCount ?? 1))),
    setCount: (count: number) => void (wantedCount.value = count),
    canBuy: computed(() => (selected.value?.maxCount ?? 0) > 0),
    choose(index: number, value: string) {
      if (chosen.value[index] === value) return
      chosen.value = chosen.value.with(index, value)
      wantedCount.value = 1
    },
  })
}
