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

const keyOf = (values: readonly string[]) => values.join(',')

/** Formats a variant key, or the comma-separated options of an order, for display. */
export const formatOptionNames = (key = '') => key.split(',').filter(Boolean).join(' · ')

/** Returns the values of the first variant that can be bought. JavaScript sorts integer-like keys before all others. */
function firstChoice({ attributes, variants }: Offer, most: MaxQuantityRule) {
  const [key = ''] = Object.entries(variants).find(([, variant]) => (most(variant) ?? 0) > 0) ?? []
  const values = key.split(',')
  return attributes.map((_, index) => values[index] ?? '')
}

/** Returns the index of the attribute that determines the variants' pictures (such as the colour), with a picture for each of its values. */
function picturesByValue({ attributes, variants }: Offer) {
  const rows = Object.entries(variants).map(([key, { image }]) => ({ values: key.split(','), image }))
  for (const index of attributes.keys()) {
    const pictures = new Map<string, string>()
    const isTold = rows.every(({ values, image }) => {
      const known = pictures.get(values[index]!)
      if (image && !known) pictures.set(values[index]!, image)
      return image && (!known || known === image)
    })
    if (isTold && new Set(pictures.values()).size > 1) return { index, pictures }
  }
  return undefined
}

export type Variants = ReturnType<typeof useVariants>

/** The selected variant and quantity, shared by `VariantSheet` and the page that opens it. */
export function useVariants(offer: () => Offer | undefined, most: MaxQuantityRule = ({ stock }) => stock) {
  const shown = computed(offer)
  const chosen = ref<string[]>([])
  const wanted = ref(1)

  const key = computed(() => keyOf(chosen.value))
  const variant = computed(() => (shown.value?.attributes.length ? shown.value.variants[key.value] : undefined))
  /** The selected variant with the product's data as fallback. */
  const selected = computed(() => {
    if (!shown.value) return undefined
    const { product, attributes } = shown.value
    const { id, ...of } = variant.value ?? (attributes.length ? { ...product, stock: 0, quota: 0 } : product)
    return {
      ...product,
      ...of,
      image: of.image || product.image,
      price: of.price || product.price,
      unique: id,
      stock: of.stock ?? 0,
      maxCount: Math.max(0, Math.trunc(most(of) ?? 0)),
    }
  })

  // Keeps the selection when the same product is reloaded.
  watch(
    shown,
    (now, before) => {
      if (!now || (now.product.id === before?.product.id && (!now.attributes.length || now.variants[key.value]))) return
      chosen.value = firstChoice(now, most)
      wanted.value = 1
    },
    { immediate: true },
  )

  const pictures = computed(() => shown.value && picturesByValue(shown.value))
  /** The values of each attribute; `soldOut` if they are not available with the other selected values. */
  const choices = computed(() =>
    (shown.value?.attributes ?? []).map(({ attrName, attrValues }, index) => ({
      name: attrName,
      chosen: chosen.value[index] ?? '',
      values: attrValues.map((value): ChoiceOption<string> => {
        const found = shown.value!.variants[keyOf(chosen.value.with(index, value))]
        const isOpen = chosen.value.every((other, at) => other || at === index)
        return {
          value,
          title: value,
          picture: pictures.value?.index === index ? pictures.value.pictures.get(value) : undefined,
          soldOut: isOpen && !(found && (most(found) ?? 0) > 0),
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
    count: computed(() => Math.max(1, Math.min(Math.trunc(Number(wanted.value)) || 1, selected.value?.maxCount ?? 1))),
    setCount: (count: number) => void (wanted.value = count),
    canBuy: computed(() => (selected.value?.maxCount ?? 0) > 0),
    choose(index: number, value: string) {
      if (chosen.value[index] === value) return
      chosen.value = chosen.value.with(index, value)
      wanted.value = 1
    },
  })
}
