/*
 * Lists a fixed set of trips, one page at a time, with title and city in the caller's language.
 */
import type { TravelProduct } from '../../src/api/travel'
import { drawing } from '../drawings'
import { say, texts } from '../texts'
import { open, pageOf, type Feature } from '../world'

/**
 * Title and city hold English, Arabic and Chinese between bars; `inLanguage` picks one when a page
 * is answered.
 */
const products: TravelProduct[] = [
  { id: 1, productCode: 'IST7D6N', title: 'Istanbul and Cappadocia, from mosque to balloon | إسطنبول وكابادوكيا، من المسجد إلى المنطاد | 伊斯坦布尔与卡帕多奇亚', cityName: 'Istanbul | إسطنبول | 伊斯坦布尔', images: [drawing('views/istanbul')] },
  { id: 2, productCode: 'XIY5D4N', title: 'Silk Road tables: Xi’an and Lanzhou | موائد طريق الحرير: شيآن ولانتشو | 丝路美食：西安和兰州', cityName: 'Xi’an | شيآن | 西安', images: [drawing('views/silkroad')] },
  { id: 3, productCode: 'KUL4D3N', title: 'Malaysia for families: KL and Langkawi | ماليزيا للعائلات: كوالالمبور ولنكاوي | 马来西亚亲子游：吉隆坡和兰卡威', cityName: 'Kuala Lumpur | كوالالمبور | 吉隆坡', images: [drawing('views/langkawi')] },
  { id: 4, productCode: 'SJJ6D5N', title: 'Sarajevo, Mostar and the green hills | سراييفو وموستار والتلال الخضراء | 萨拉热窝、莫斯塔尔与青山', cityName: 'Sarajevo | سراييفو | 萨拉热窝', images: [drawing('views/mostar')] },
]

/**
 * Returns a copy, so the shared trip keeps its three languages for the next caller.
 */
const inLanguage = (language: string) => (product: TravelProduct) => ({
  ...product,
  title: say(texts(product.title ?? ''), language),
  cityName: say(texts(product.cityName ?? ''), language),
})

/**
 * This list takes its page number from `current`, whereas `pageOf` is given `page`. The query is
 * therefore copied with the value moved over, and `1` when it is absent.
 */
const travel: Feature = () => ({
  'GET travel/product/list': open(call => pageOf(products, { ...call, query: { ...call.query, page: call.query.current ?? '1' } }).list.map(inLanguage(call.language))),
})

export default travel
