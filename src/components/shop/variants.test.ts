import { expect, test } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useVariants, type Offer, type MaxQuantityRule } from './variants'

const tin = (id: number, stock: number, more = {}) => ({ id, stock, price: `${id}.5`, image: `/${id}.jpg`, ...more })
const scarf: Offer = {
  product: { id: 9, storeName: 'Scarf', image: '/scarf.jpg', price: '8', stock: 40 },
  attributes: [
    { attrName: 'Colour', attrValues: ['Blue', 'Sand'] },
    { attrName: 'Size', attrValues: ['S', 'L'] },
  ],
  variants: { 'Blue,S': tin(1, 0), 'Blue,L': tin(2, 3, { quota: 2 }), 'Sand,S': tin(3, 5, { quota: 0 }) },
}
const plain: Offer = { product: { id: 7, storeName: 'Tea', price: '4', stock: 2 }, attributes: [], variants: {} }

const choose = (offer: Offer, rule?: MaxQuantityRule) => effectScope().run(() => useVariants(() => offer, rule))!

test('the first variant that can be bought is chosen; another one brings its own price, picture and stock', () => {
  const variants = choose(scarf)
  expect(variants).toMatchObject({ selectedNames: 'Blue · L', count: 1, canBuy: true, selected: { unique: 2, storeName: 'Scarf', price: '2.5', image: '/2.jpg', stock: 3 } })
  variants.setCount(2)
  variants.choose(0, 'Sand')
  expect(variants).toMatchObject({ selectedNames: '', count: 1, canBuy: false, selected: { unique: 9, price: '8', image: '/scarf.jpg', stock: 0 } })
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
])('of two tins, %d are wanted and %d are bought', (wanted, bought) => {
  const variants = choose(plain)
  variants.setCount(wanted)
  expect(variants.count).toBe(bought)
})

test('a screen may sell by another rule than the stock', () => {
  const variants = choose(scarf, ({ stock = 0, quota = 0 }) => Math.min(stock, quota, 1))
  expect(variants.selectedNames).toBe('Blue · L')
  variants.setCount(3)
  expect(variants.count).toBe(1)
  variants.choose(0, 'Sand')
  variants.choose(1, 'S')
  expect(variants.canBuy).toBe(false)
})

test('sold out altogether, nothing is chosen; numbers come by their size; what is loaded again keeps the choice', async () => {
  const gone = choose({ ...scarf, variants: { 'Blue,S': tin(1, 0) } })
  expect(gone).toMatchObject({ selectedNames: '', canBuy: false, selected: { unique: 9, stock: 0 } })

  const sizes = { ...scarf, attributes: [{ attrName: 'Size', attrValues: ['40', '38'] }], variants: { 40: tin(40, 1), 38: tin(38, 1) } }
  const offer = ref<Offer>(sizes)
  const variants = effectScope().run(() => useVariants(() => offer.value))!
  expect(variants.selectedNames).toBe('38')
  variants.choose(0, '40')
  offer.value = { ...sizes, variants: { 40: tin(40, 0), 38: tin(38, 1) } }
  expect(variants).toMatchObject({ selectedNames: '40', canBuy: false })

  // The quantity is also kept for products without options.
  offer.value = plain
  await nextTick()
  variants.setCount(2)
  offer.value = { ...plain }
  await nextTick()
  expect(variants.count).toBe(2)
})

test('the values that change the picture show it', () => {
  const variants = { 'Blue,S': tin(1, 1), 'Blue,L': tin(2, 1, { image: '/1.jpg' }), 'Sand,S': tin(3, 1), 'Sand,L': tin(4, 1, { image: '/3.jpg' }) }
  expect(choose({ ...scarf, variants }).choices.map(({ values }) => values.map(({ picture }) => picture))).toEqual([
    ['/1.jpg', '/3.jpg'],
    [undefined, undefined],
  ])
})
