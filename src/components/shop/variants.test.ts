import { expect, test } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useVariantSelection, type ProductWithVariants, type MaxQuantityRule } from './variants'

const createVariant = (id: number, stock: number, more = {}) => ({
  id,
  stock,
  price: `${id}.5`,
  image: `/${id}.jpg`,
  ...more,
})
const scarf: ProductWithVariants = {
  product: { id: 9, storeName: 'Scarf', image: '/scarf.jpg', price: '8', stock: 40 },
  attributes: [
    { attrName: 'Colour', attrValues: ['Blue', 'Sand'] },
    { attrName: 'Size', attrValues: ['S', 'L'] },
  ],
  variants: {
    'Blue,S': createVariant(1, 0),
    'Blue,L': createVariant(2, 3, { quota: 2 }),
    'Sand,S': createVariant(3, 5, { quota: 0 }),
  },
}
const withoutOptions: ProductWithVariants = {
  product: { id: 7, storeName: 'Tea', price: '4', stock: 2 },
  attributes: [],
  variants: {},
}

const selectVariant = (offer: ProductWithVariants, rule?: MaxQuantityRule) =>
  effectScope().run(() => useVariantSelection(() => offer, rule))!

test('selects the first available variant; each variant has its own price, picture and stock', () => {
  const variants = selectVariant(scarf)
  expect(variants).toMatchObject({
    selectedNames: 'Blue · L',
    count: 1,
    canBuy: true,
    selected: { unique: 2, storeName: 'Scarf', price: '2.5', image: '/2.jpg', stock: 3 },
  })
  variants.setCount(2)
  variants.choose(0, 'Sand')
  expect(variants).toMatchObject({
    selectedNames: '',
    count: 1,
    canBuy: false,
    selected: { unique: 9, price: '8', image: '/scarf.jpg', stock: 0 },
  })
  variants.choose(1, 'S')
  expect(variants.selected).toMatchObject({ unique: 3, stock: 5 })
  expect(variants.choices.map(({ values }) => values.map(({ soldOut }) => soldOut))).toEqual([
    [true, false],
    [false, true],
  ])
  variants.choose(0, 'Blue')
  // Variants that are sold out can be selected.
  expect(variants).toMatchObject({ selectedNames: 'Blue · S', canBuy: false, selected: { unique: 1, stock: 0 } })
})

test.each([
  [2, 2],
  [99, 2],
  [0, 1],
  [-3, 1],
  [1.9, 1],
  [Number.NaN, 1],
])('with a stock of 2, the quantity %d is corrected to %d', (wanted, expected) => {
  const variants = selectVariant(withoutOptions)
  variants.setCount(wanted)
  expect(variants.count).toBe(expected)
})

test('a screen can limit the quantity by another rule than the stock', () => {
  const variants = selectVariant(scarf, ({ stock = 0, quota = 0 }) => Math.min(stock, quota, 1))
  expect(variants.selectedNames).toBe('Blue · L')
  variants.setCount(3)
  expect(variants.count).toBe(1)
  variants.choose(0, 'Sand')
  variants.choose(1, 'S')
  expect(variants.canBuy).toBe(false)
})

test('selects nothing if all variants are sold out, and keeps the selection when the product is reloaded', async () => {
  const soldOut = selectVariant({ ...scarf, variants: { 'Blue,S': createVariant(1, 0) } })
  expect(soldOut).toMatchObject({ selectedNames: '', canBuy: false, selected: { unique: 9, stock: 0 } })

  const sizes = {
    ...scarf,
    attributes: [{ attrName: 'Size', attrValues: ['40', '38'] }],
    variants: { 40: createVariant(40, 1), 38: createVariant(38, 1) },
  }
  const offer = ref<ProductWithVariants>(sizes)
  const variants = effectScope().run(() => useVariantSelection(() => offer.value))!
  // JavaScript sorts object keys that are integers, so 38 is the first variant
  expect(variants.selectedNames).toBe('38')
  variants.choose(0, '40')
  offer.value = { ...sizes, variants: { 40: createVariant(40, 0), 38: createVariant(38, 1) } }
  expect(variants).toMatchObject({ selectedNames: '40', canBuy: false })

  // The quantity is also kept for products without options.
  offer.value = withoutOptions
  await nextTick()
  variants.setCount(2)
  offer.value = { ...withoutOptions }
  await nextTick()
  expect(variants.count).toBe(2)
})

test.each([
  ['3', 'Sand · S', 4],
  ['7', 'Blue · L', 1],
])('a selection to begin with, variant %s, is only kept with its quantity', (variant, selectedNames, count) => {
  const variants = effectScope().run(() => useVariantSelection(() => scarf, undefined, { variant, count: '4' }))
  expect(variants).toMatchObject({ selectedNames, count })
})

test('option values have a picture if the picture depends on them', () => {
  const variants = {
    'Blue,S': createVariant(1, 1),
    'Blue,L': createVariant(2, 1, { image: '/1.jpg' }),
    'Sand,S': createVariant(3, 1),
    'Sand,L': createVariant(4, 1, { image: '/3.jpg' }),
  }
  expect(
    selectVariant({ ...scarf, variants }).choices.map(({ values }) => values.map(({ picture }) => picture)),
  ).toEqual([
    ['/1.jpg', '/3.jpg'],
    [undefined, undefined],
  ])
})
