import { computed, reactive, ref, watch } from 'vue'
import type { ProductAttribute, ProductVariant } from '@/api/product'
import type { Id } from '@/utils/server/read'
import type { ChoiceOption } from '../ChoiceChips.vue'

/** What a screen sells: the thing, what can be chosen of it, and each combination by its key. */
export interface Offer {
  product: { id: Id; storeName: string; image?: string; price?: string; currency?: string; stock?: number; quota?: number }
  attributes: readonly ProductAttribute[]
  variants: Readonly<Record<string, ProductVariant>>
}

type Amounts = Pick<ProductVariant, 'quota'> & { stock?: number }
/** How many of a variant one buyer may take: each screen has its rule, such as the least of stock, quota and a limit per person. */
export type MaxQuantityRule = (of: Amounts) => number | undefined

const keyOf = (values: readonly string[]) => values.join(',')

/** The values of a key, or the text of chosen options as the server keeps it, for people. */
export const formatOptionNames = (key = '') => key.split(',').filter(Boolean).join(' · ')

/** The first combination that can be bought. Keys that are whole numbers come first in any record, by their size. */
function firstChoice({ attributes, variants }: Offer, most: MaxQuantityRule) {
  const [key = ''] = Object.entries(variants).find(([, variant]) => (most(variant) ?? 0) > 0) ?? []
  const values = key.split(',')
  return attributes.map((_, index) => values[index] ?? '')
}

/** The attribute, if any, whose values are told apart by the pictures of their variants: value by value. */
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

/** What the user chooses of an offer, and how many. The sheet shows it; the screen acts on it. */
export function useVariants(offer: () => Offer | undefined, most: MaxQuantityRule = ({ stock }) => stock) {
  const shown = computed(offer)
  const chosen = ref<string[]>([])
  const wanted = ref(1)

  const key = computed(() => keyOf(chosen.value))
  const variant = computed(() => (shown.value?.attributes.length ? shown.value.variants[key.value] : undefined))
  /** The variant on view, else the product. */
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

  // what was chosen stays when the same thing is loaded again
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
  /** The values of each attribute; crossed out where the rest of the choice leaves none to buy. */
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
    /** The chosen values for people; empty when no variant is chosen. */
    selectedNames: computed(() => (variant.value ? formatOptionNames(key.value) : '')),
    /** Always a whole number from 1 up to what may be bought. */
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
