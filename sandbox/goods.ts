/*
 * Turns text tables into the products of a sample shop and shapes them for its responses. While
 * the module loads, the option table becomes `attributes` and then the category table becomes
 * `categories`, which looks its options up in the former. `createProduct` derives everything else
 * from a product's id by arithmetic, so an id gives the same product on each run. The lookups and
 * `checkStock` work on those products and refuse what cannot be bought, while the `to...`
 * functions translate texts and rename fields for the client. Ids depend on positions in the
 * tables, so moving a row changes what an id means.
 */
import type { ProductRow } from '../src/api/product'
import { getDrawingUrl } from './drawings'
import { refuse } from './protocol'
import { MINIMAL_RECORD_IDS } from './terse'
import { translate, parseTranslations, type TranslatedText } from './texts'

/**
 * A product of the shop. The samples have eight categories with five kinds of products each, and each kind is sold from
 * three places of origin.
 */
export interface ShopProduct {
  /**
   * Counts from 1. `createProduct` reads category, kind and place of origin out of this number, so
   * it is more than a label.
   */
  id: number
  /**
   * Counts from 1, so code that looks into `categories` has to subtract 1.
   */
  category: number
  /**
   * Category times ten plus the position of the kind, both from 1: the fifth kind of category 3 is
   * 35. `getShopCategories` builds the same number for its children.
   */
  kind: number
  name: TranslatedText
  picture: string
  unit: TranslatedText
  /**
   * Price before the factors of the options. It equals the price of the first variant, because the
   * first value of every option in the table has the factor 1.
   */
  price: number
  /** Equal to `price` if there is no discount. */
  originalPrice: number
  sold: number
  attributes: Attribute[]
  /**
   * One for each combination of option values. Products without options have a single variant with the product's id.
   */
  variants: Variant[]
  /** No longer for sale. */
  withdrawn?: boolean
}

/**
 * What a client may see of an option. The price factors and pictures of the values are used up in
 * the variants and not kept here.
 */
interface Attribute {
  name: TranslatedText
  values: TranslatedText[]
}

/**
 * One way to buy a product. `values` has one entry per option, in the order of the product's
 * `attributes`; text keys built from it depend on that order.
 */
export interface Variant {
  id: number
  values: TranslatedText[]
  picture: string
  price: number
  /**
   * 0 means sold out. Otherwise `createProduct` gives between 3 and 62 pieces.
   */
  stock: number
}

/**
 * A category with its three places of origin, followed by its products: picture | unit | price | attributes | name.
 */
const SHOP_CATEGORIES = `
Dates and sweets | تمور وحلويات | 椰枣甜点 / Madinah | المدينة المنورة | 麦地那 / Al-Qassim | القصيم | 卡西姆 / Siwa | سيوة | 锡瓦
goods/dates-mixed | box | 24.9 | filling box | Stuffed Medjool dates | تمر مجدول محشو | 夹心椰枣
goods/dates-plain | bag | 14 | weight | Ajwa dates | تمر العجوة | 阿杰瓦椰枣
goods/chocolate-dates | jar | 16.5 | weight | Chocolate dates | تمر بالشوكولاتة | 巧克力椰枣
goods/dates-orange | box | 19.8 | | Dates with candied orange | تمر ببرتقال مسكّر | 橙香椰枣
goods/dates-almond | box | 21.5 | box | Almond dates | تمر باللوز | 杏仁椰枣

Prayer | للصلاة | 礼拜用品 / Istanbul | إسطنبول | 伊斯坦布尔 / Bursa | بورصة | 布尔萨 / Samarkand | سمرقند | 撒马尔罕
goods/prayer-mat-green | piece | 38 | mat thickness | Velvet prayer mat | سجادة صلاة مخملية | 丝绒礼拜毯
goods/prayer-mat-blue | piece | 18.5 | mat | Travel prayer mat | سجادة صلاة للسفر | 旅行礼拜毯
goods/prayer-mat-red | piece | 22 | mat | Children’s prayer mat | سجادة صلاة للأطفال | 儿童礼拜毯
goods/prayer-mat-green | piece | 46 | mat thickness | Padded prayer mat | سجادة صلاة مبطنة | 加厚礼拜毯
goods/prayer-mat-blue | piece | 79 | | Silk prayer mat | سجادة صلاة حريرية | 真丝礼拜毯

Honey and spreads | عسل ومربيات | 蜂蜜果酱 / Hadramawt | حضرموت | 哈德拉毛 / Kashmir | كشمير | 克什米尔 / Anatolia | الأناضول | 安纳托利亚
goods/honey | jar | 32 | weight | Sidr honey | عسل سدر | 枣花蜜
goods/fig-jam | jar | 8.9 | weight | Fig jam | مربى التين | 无花果酱
goods/sesame-paste | jar | 9.4 | weight | Tahini | طحينة | 芝麻酱
goods/pomegranate-syrup | bottle | 11.8 | volume | Pomegranate syrup | دبس الرمان | 石榴糖浆
offers/acacia-honey | jar | 21 | weight | Acacia honey | عسل الأكاسيا | 槐花蜜

Tea and coffee | شاي وقهوة | 茶与咖啡 / Rize | ريزه | 里泽 / Yemen | اليمن | 也门 / Java | جاوة | 爪哇
goods/black-tea | tin | 9.9 | | Black tea | شاي أسود | 红茶
goods/mint-tea | tin | 9.5 | weight | Mint green tea | شاي أخضر بالنعناع | 薄荷绿茶
goods/cardamom-coffee | bag | 14 | weight grind | Cardamom coffee | قهوة بالهيل | 豆蔻咖啡
offers/teapot | set | 64 | pattern cups | Painted tea set | طقم شاي مزخرف | 手绘茶具
offers/coffee | bag | 17.2 | weight grind | Mountain coffee | قهوة جبلية | 高山咖啡

Pantry | المؤونة | 厨房食材 / Jenin | جنين | 杰宁 / Andalusia | الأندلس | 安达卢西亚 / Izmir | إزمير | 伊兹密尔
goods/olive-oil | bottle | 18.9 | volume | Olive oil | زيت زيتون | 橄榄油
goods/rice | bag | 12.4 | weight | Long-grain rice | أرز طويل الحبة | 长粒香米
offers/olives | jar | 7.8 | weight | Green olives | زيتون أخضر | 青橄榄
offers/chilli-paste | jar | 6.9 | | Harissa | هريسة حارة | 哈里萨辣酱
offers/tomato-paste | tin | 4.6 | weight | Tomato paste | معجون طماطم | 番茄酱

Nuts and fruit | مكسرات وفواكه | 坚果果干 / Multan | ملتان | 木尔坦 / Kerala | كيرالا | 喀拉拉 / Zanzibar | زنجبار | 桑给巴尔
goods/roasted-nuts | bag | 11.2 | weight | Roasted nut mix | مكسرات محمصة | 烤混合坚果
goods/dried-mango | bag | 8.6 | weight | Dried mango | مانجو مجففة | 芒果干
offers/peanut-butter | jar | 7.4 | weight | Peanut butter | زبدة الفول السوداني | 花生酱
offers/mango | tin | 5.2 | | Mango in syrup | مانجو بالقطر | 糖水芒果
offers/pineapple | tin | 4.9 | | Pineapple rings | حلقات أناناس | 菠萝圈

Scarves | أوشحة | 头巾 / Damascus | دمشق | 大马士革 / Jaipur | جايبور | 斋浦尔 / Fes | فاس | 非斯
goods/hijab-rose | piece | 15.9 | scarf size edge | Chiffon scarf | حجاب شيفون | 雪纺头巾
goods/hijab-blue | piece | 12.5 | scarf size | Cotton scarf | حجاب قطني | 棉质头巾
goods/hijab-sand | piece | 13.9 | scarf size | Jersey scarf | حجاب جيرسيه | 针织头巾
goods/hijab-rose | piece | 42 | scarf | Silk scarf | حجاب حريري | 真丝头巾
goods/hijab-blue | set | 36 | | Scarves for a week | أوشحة لأسبوع كامل | 一周头巾套装

Scents and care | عطور وعناية | 香氛护理 / Taif | الطائف | 塔伊夫 / Isparta | إسبرطة | 伊斯帕尔塔 / Aleppo | حلب | 阿勒颇
goods/attar-oud | bottle | 48 | scent drops | Alcohol-free attar | عطر زيتي بلا كحول | 无酒精香精油
goods/rose-water | bottle | 9.8 | volume | Rose water | ماء الورد | 玫瑰水
goods/olive-soap | piece | 5.4 | | Olive soap | صابون الزيتون | 橄榄皂
goods/lavender-soap | piece | 5.9 | | Lavender soap | صابون اللافندر | 薰衣草皂
offers/rose-soap | bottle | 8.2 | volume | Rose hand wash | غسول يدين بالورد | 玫瑰洗手液`

/**
 * The keys are the words in the second column of the product rows. The lookup there is not
 * checked, so a new word in the table needs an entry here, or the product ends up without a unit.
 */
const UNITS: Record<string, TranslatedText> = {
  box: parseTranslations('boxes | علبة | 盒'),
  bag: parseTranslations('bags | كيس | 袋'),
  jar: parseTranslations('jars | برطمان | 罐'),
  tin: parseTranslations('tins | علبة | 听'),
  bottle: parseTranslations('bottles | زجاجة | 瓶'),
  piece: parseTranslations('pieces | قطعة | 件'),
  set: parseTranslations('sets | طقم | 套'),
}

/** Name of each option, and its values with their price factor and, if visible, their picture. */
const ATTRIBUTES: Record<string, string> = {
  filling:
    'Filling | الحشوة | 夹心 / 1 goods/dates-mixed Assorted | تشكيلة | 混合 / 1 goods/dates-pistachio Pistachio | فستق | 开心果 / 0.96 goods/dates-almond Almond | لوز | 杏仁 / 0.9 goods/dates-orange Candied orange | برتقال مسكّر | 橙皮 / 0.8 goods/dates-plain Plain | سادة | 原味',
  box: 'Box | العلبة | 规格 / 1 - 18 pieces | 18 حبة | 18颗 / 0.6 - 9 pieces | 9 حبات | 9颗 / 1.8 - 36 pieces | 36 حبة | 36颗',
  weight:
    'Weight | الوزن | 重量 / 1 - 500 g | 500 غ | 500克 / 0.55 - 250 g | 250 غ | 250克 / 1.9 - 1 kg | 1 كغ | 1千克',
  volume: 'Volume | الحجم | 容量 / 1 - 750 ml | 750 مل | 750毫升 / 0.5 - 250 ml | 250 مل | 250毫升',
  mat: 'Colour | اللون | 颜色 / 1 goods/prayer-mat-green Green | أخضر | 绿色 / 1 goods/prayer-mat-blue Blue | أزرق | 蓝色 / 1.05 goods/prayer-mat-red Red | أحمر | 红色',
  thickness: 'Padding | البطانة | 厚度 / 1 - Thin | رقيقة | 薄款 / 1.25 - Thick | سميكة | 厚款',
  scarf:
    'Colour | اللون | 颜色 / 1 goods/hijab-rose Rose | وردي | 玫瑰色 / 1 goods/hijab-blue Blue | أزرق | 蓝色 / 1 goods/hijab-sand Sand | رملي | 沙色',
  size: 'Size | المقاس | 尺寸 / 1 - 180 × 70 cm | 180 × 70 سم | 180 × 70厘米 / 1.2 - 200 × 85 cm | 200 × 85 سم | 200 × 85厘米',
  edge: 'Edge | الحافة | 边饰 / 1 - Plain | سادة | 素边 / 1.1 - Fringed | بأهداب | 流苏',
  grind: 'Grind | الطحن | 研磨 / 1 - Ground | مطحونة | 咖啡粉 / 1 - Whole beans | حبوب كاملة | 咖啡豆',
  scent:
    'Scent | الرائحة | 香型 / 1 goods/attar-oud Oud | عود | 沉香 / 0.8 goods/attar-musk Musk | مسك | 麝香 / 0.9 goods/attar-rose Rose | ورد | 玫瑰',
  drops: 'Bottle | الزجاجة | 规格 / 1 - 6 ml | 6 مل | 6毫升 / 0.6 - 3 ml | 3 مل | 3毫升 / 1.8 - 12 ml | 12 مل | 12毫升',
  // two hundred variants in total
  pattern: `Pattern | النقش | 花纹${Array.from({ length: 25 }, (_, n) => ` / ${1 + (n % 4) / 10} - No. ${n + 1} | رقم ${n + 1} | ${n + 1}号`).join('')}`,
  cups: `Cups | الأكواب | 杯数${[6, 2, 4, 8, 10, 12, 16, 18].map(n => ` / ${0.6 + n / 15} - ${n} cups | ${n} أكواب | ${n}杯`).join('')}`,
}

/**
 * A parsed option value. `factor` multiplies the price of the product, and factors of several
 * options multiply each other. `picture` is undefined if the table has "-", and then another value
 * or the product supplies it.
 */
interface Value {
  name: TranslatedText
  factor: number
  picture?: string
}

/**
 * Has to be filled before `categories` is built, because the product rows resolve their option
 * keys here once, while the module loads.
 */
const attributes = new Map(
  Object.entries(ATTRIBUTES).map(([key, line]) => {
    // The separator includes its spaces. The first part names the option and the others are its
    // values, in the order that also decides the numbering of variants.
    const [name = '', ...values] = line.split(' / ')
    return [
      key,
      {
        name: parseTranslations(name),
        values: values.map((value): Value => {
          // Two words without spaces, then the rest of the line: "0.96 goods/dates-almond Almond |
          // ..." gives the factor 0.96, the picture and the names. A value that lacks one of the
          // three parts does not match, and taking `null` apart throws while the module loads.
          const [, factor, picture = '', names = ''] = /^(\S+) (\S+) (.+)$/.exec(value)!
          return {
            name: parseTranslations(names),
            factor: Number(factor),
            picture: picture === '-' ? undefined : getDrawingUrl(picture as 'goods/honey'),
          }
        }),
      },
    ]
  }),
)

/**
 * The trim removes the line break after the opening backtick. A blank line separates categories,
 * so there must be none between the products of one category.
 */
const categories = SHOP_CATEGORIES.trim()
  .split('\n\n')
  .map(block => {
    // The first line holds the category and its places, separated by slashes; every further line
    // is a product.
    const [head = '', ...rows] = block.split('\n')
    const [name = '', ...places] = head.split(' / ')
    return {
      name: parseTranslations(name),
      places: places.map(parseTranslations),
      kinds: rows.map(row => {
        // Splits at the bare bar and trims afterwards. Splitting at a bar with spaces would lose
        // an empty column, since in "19.8 | | Dates" the two bars share one space. An empty option
        // column gives the key "", which has no entry in `attributes`, so `flatMap` leaves an
        // empty list. The remaining columns are the names and are joined again for the parser.
        const [picture = '', unit = '', price, attributeKeys = '', ...names] = row.split('|').map(part => part.trim())
        return {
          picture: getDrawingUrl(picture as 'goods/honey'),
          unit: UNITS[unit]!,
          price: Number(price),
          attributes: attributeKeys.split(' ').flatMap(key => attributes.get(key) ?? []),
          name: parseTranslations(names.join('|')),
        }
      }),
    }
  })

/**
 * Keeps products of factors at two decimals: 24.9 * 1.28 is 31.872 and becomes 31.87. Round the
 * final amount rather than the steps before it, or the differences add up.
 */
export const roundToCents = (amount: number) => Math.round(amount * 100) / 100

/**
 * Reads the id like a number with mixed digits: the category changes fastest, then the kind, then
 * the place. For id 50 the index is 49, so the category is 49 % 8 = 1 (Prayer), the kind is 6 % 5
 * = 1 (Travel prayer mat) and the repetition is 1 (Bursa). Forty ids in a row therefore cover
 * every kind once.
 */
function createProduct(id: number): ShopProduct {
  const index = id - 1
  const category = index % categories.length
  const { kinds, places } = categories[category]!
  const kind = Math.floor(index / categories.length) % kinds.length
  // the same kind of product is sold from several places, each time at a higher price
  const repetition = Math.floor(index / categories.length / kinds.length)
  // The base price is renamed because the product's own price, raised by the repetition, is
  // calculated below.
  const { name, picture, unit, price: basePrice, attributes } = kinds[kind]!
  // Ids above 120 have the repetition 3 and start again with the first place, but at a price that
  // is higher still.
  const place = places[repetition % places.length]!
  // Ten percent of the base price is added per repetition: 18.5 becomes 20.35 for product 50, and
  // 24.9 becomes 32.37 for product 121.
  const price = roundToCents(basePrice * (1 + repetition * 0.1))
  // Builds every combination of values by extending each partial combination with each value of
  // the next option. The last option changes fastest: Green Thin, Green Thick, Blue Thin and so
  // on. The start value is a list with one empty combination; with an empty list there would be no
  // results at all, and products without options would have no variant.
  const combinations = attributes.reduce<Value[][]>(
    (combinations, { values }) => combinations.flatMap(combination => values.map(value => [...combination, value])),
    [[]],
  )
  // Variant 7 of product 1 combines Almond (0.96) with 9 pieces (0.6): its id is 1008, its price
  // 24.9 * 0.96 * 0.6 = 14.34, rounded once at the end, and its stock (7 + 91) % 60 + 3 = 41. Ids
  // of different products stay apart as long as a product has fewer than 1000 variants. The
  // picture comes from the first value that has one. Every sixth variant has no stock, nor does
  // any variant of products such as 23 and 47.
  const variants = combinations.map((values, variantIndex): Variant => ({
    id: values.length ? id * 1000 + variantIndex + 1 : id,
    values: values.map(value => value.name),
    picture: values.find(value => value.picture)?.picture ?? picture,
    price: roundToCents(values.reduce((sum, { factor }) => sum * factor, price)),
    // some variants are sold out; for some products, all of them
    stock: id % 24 === 23 || variantIndex % 6 === 5 ? 0 : ((id * 7 + variantIndex * 13) % 60) + 3,
  }))
  // Product 1 has a discount, as 1 % 3 is 1: its original price is 24.9 * 1.28 = 31.87. The
  // formula for `kind` has room for nine kinds in a category before ids run into those of the next
  // one. In Chinese the place comes before the product and needs no word in between.
  return {
    id,
    category: category + 1,
    kind: (category + 1) * 10 + kind + 1,
    name: parseTranslations(`${name.en} from ${place.en} | ${name.ar} من ${place.ar} | ${place.zh}${name.zh}`),
    picture,
    unit,
    price,
    originalPrice: id % 3 === 1 ? roundToCents(price * 1.28) : price,
    sold: (id * 397) % 2600,
    attributes: attributes.map(attribute => ({
      name: attribute.name,
      values: attribute.values.map(value => value.name),
    })),
    variants,
  }
}

/** All available products, and two that are no longer for sale. */
export const createSampleProducts = (): ShopProduct[] => [
  ...Array.from({ length: 120 }, (_, index) => createProduct(index + 1)),
  { ...createProduct(121), withdrawn: true },
  { ...createProduct(122), withdrawn: true },
]

/**
 * Products without the `withdrawn` field count as on sale, so only the two special samples have to
 * set it.
 */
export const isOnSale = ({ withdrawn }: ShopProduct) => !withdrawn

/** Returns the product with this id; rejects the request if it is no longer for sale. */
export const findProduct = (goods: readonly ShopProduct[], id: unknown) =>
  goods.find(product => product.id === Number(id) && isOnSale(product)) ?? refuse('This product is no longer available')

/** Returns a variant by its id, which the shop calls `unique` or `attrValueId`. */
export const findVariant = (product: ShopProduct, id: unknown) =>
  product.variants.find(variant => variant.id === Number(id))

/** Returns a variant and its quantity; rejects the request if there is not enough stock. */
export function checkStock(product: ShopProduct, variantId: unknown, quantity: unknown) {
  // An id from an old cart or page may match no variant. The checks below read `variant.stock`, so
  // they rely on `refuse` not returning.
  const variant = findVariant(product, variantId) ?? refuse('Please choose the options again')
  // Accepts numbers and numeric text. A missing quantity becomes NaN and "" becomes 0; the next
  // line refuses both, as well as fractions and negative numbers.
  const count = Number(quantity)
  if (!Number.isInteger(count) || count < 1) refuse('Please choose how many')
  // Has to come before the comparison with the stock, which would otherwise report "Only 0 left".
  if (!variant.stock) refuse('Sold out. Please choose another one.')
  if (count > variant.stock) refuse(`Only ${variant.stock} left`)
  return { variantId: variant.id, count }
}

/** The values of a variant as one text, which is both its key and its display name. */
export const getVariantName = ({ values }: Variant, language: string) =>
  values.map(value => translate(value, language)).join(',')

/**
 * Is 0 only if every variant is sold out. A product without options has one variant, so the sum is
 * simply the stock of that one.
 */
export const getTotalStock = ({ variants }: ShopProduct) => variants.reduce((sum, { stock }) => sum + stock, 0)

/**
 * Rows and details both name this currency next to their amounts, which are never converted.
 * Changing it alone would relabel the prices.
 */
export const SHOP_CURRENCY = 'USD'

/**
 * Returns the promotions of a product, by type: "1" flash sale, "2" bargain, "3" group purchase. Each has the id of the
 * product.
 */
export function getPromotions({ id }: ShopProduct) {
  // Product 1 is tested first and is the only one with two promotions. For the others the last
  // digit decides: 14 has a flash sale, 27 a group purchase, 39 a bargain, and 11 nothing. The
  // order matters because lists show the first promotion only.
  const types = id === 1 ? ['1', '3'] : id % 10 === 4 ? ['1'] : id % 10 === 7 ? ['3'] : id % 10 === 9 ? ['2'] : []
  return types.map(type => ({ type, id }))
}

/**
 * Every fourth product, starting with the first, is 14 percent cheaper for members: 24.9 becomes
 * 21.41. The others get 0, which stands for no member price and is sent as "0".
 */
const getMemberPrice = ({ id, price }: ShopProduct) => (id % 4 === 1 ? roundToCents(price * 0.86) : 0)

/** Returns a product for a list. */
export function toProductRow(product: ShopProduct, language: string): ProductRow {
  const { id, name, picture, price, sold, unit } = product
  // The fields that every row has. Amounts are sent as text.
  const row = {
    id,
    image: picture,
    storeName: translate(name, language),
    price: String(price),
    currency: SHOP_CURRENCY,
  }
  // This one product is sent without the fields below, so a client has to cope with their absence.
  // A field moved up into `row` would reach it as well. Product 1 is another exception: its row
  // has no `activityH5` although it has two promotions, which only its details list.
  if (id === MINIMAL_RECORD_IDS.product) return row
  return {
    ...row,
    vip_price: String(getMemberPrice(product)),
    sales: sold,
    ficti: 40,
    unitName: translate(unit, language),
    activityH5: id === 1 ? undefined : getPromotions(product)[0],
  }
}

/**
 * Shared by all products; only the place and the category in the description differ. Parsed once
 * here instead of on each request.
 */
const DESCRIPTION = {
  first: parseTranslations(
    'Made in small batches by a family whom we have visited ourselves, and packed the day it leaves. Halal certified; nothing in it that the label does not name. | يُصنع بكميات صغيرة لدى عائلة زرناها بأنفسنا، ويُعبّأ يوم إرساله. معتمد حلال، ولا شيء فيه لا يذكره الملصق. | 由我们亲自走访过的家庭小批量制作，发货当天包装。清真认证，成分与标签完全一致。',
  ),
  second: parseTranslations('Keep it in a cool, dry place. | يُحفظ في مكان بارد وجاف. | 请存放于阴凉干燥处。'),
  from: parseTranslations('From | المنشأ | 产地'),
  check: parseTranslations('Certified by | جهة الاعتماد | 认证机构'),
}

/**
 * Returns a product with its options. `getVariantFields` returns the price and stock of a variant, which depend on the
 * promotion.
 */
export function toProductOptions(
  { id, attributes, variants }: ShopProduct,
  language: string,
  getVariantFields: (variant: Variant) => object,
) {
  // Takes a single argument, so it can be passed to `map` directly. With `translate` itself, `map`
  // would pass the index as the language.
  const toText = (text: TranslatedText) => translate(text, language)
  // The keys of `productValue` are the chosen values joined by commas in the order of
  // `productAttr`, so a client can put a key together from its selection. Product 2 offers
  // "Green,Blue,Red" and "Thin,Thick", and "Green,Thin" leads to variant 2001. Value names must
  // therefore contain no comma, and two variants with equal names would overwrite each other.
  // Products without options get an empty object instead of an entry with the key "".
  return {
    productAttr: attributes.map(({ name, values }, index) => ({
      id: id * 10 + index,
      productId: id,
      attrName: toText(name),
      attrValues: values.map(toText).join(','),
      type: 0,
      isDel: false,
    })),
    productValue: attributes.length
      ? Object.fromEntries(
          variants.map(variant => [
            getVariantName(variant, language),
            { id: variant.id, image: variant.picture, ...getVariantFields(variant) },
          ]),
        )
      : {},
  }
}

export function toProductDetail(product: ShopProduct, language: string, isFavorite: boolean) {
  const { id, name, picture, price, originalPrice, unit, variants, sold } = product
  const toText = (text: TranslatedText) => translate(text, language)
  // The product's own picture stays first and repeated ones are dropped, so the two hundred
  // variants of the tea set, which have no pictures of their own, add nothing. The last one left
  // also illustrates the description.
  const pictures = [...new Set([picture, ...variants.map(variant => variant.picture)])].slice(0, 5)
  // The product does not store its place, so it is calculated again: 40 is eight categories times
  // five kinds, and 3 is the number of places. Product 50 gives floor(49 / 40) = 1, the second
  // place, as in `createProduct`. If the tables change in size, these numbers have to change too.
  const place = categories[product.category - 1]!.places[Math.floor((id - 1) / 40) % 3]!
  // `sliderImage` is a list encoded as JSON inside a text field, so clients have to parse it
  // separately. `stock` is the sum over the variants; the stock of a single one is in
  // `productValue`.
  const productInfo = {
    id,
    storeName: toText(name),
    image: picture,
    sliderImage: JSON.stringify(pictures),
    videoLink: '',
    price: String(price),
    vipPrice: String(getMemberPrice(product)),
    otPrice: String(originalPrice),
    currency: SHOP_CURRENCY,
    stock: getTotalStock(product),
    sales: sold,
    ficti: 40,
    unitName: toText(unit),
    content: `<p>${toText(DESCRIPTION.first)}</p><p><img src="${pictures.at(-1)}"></p><table><tr><th>${toText(DESCRIPTION.from)}</th><td>${toText(place)}</td></tr><tr><th>${toText(DESCRIPTION.check)}</th><td>JAKIM, HAK</td></tr></table><p>${toText(DESCRIPTION.second)} <a href="/pages/goods_cate/goods_cate">${toText(categories[product.category - 1]!.name)}</a></p>`,
  }
  // The variants have their regular prices here. Promotions are only listed, as an empty array if
  // there are none, and do not change any amount.
  return {
    productInfo,
    userCollect: isFavorite,
    ...toProductOptions(product, language, variant => ({ price: String(variant.price), stock: variant.stock })),
    priceName: '0',
    activityAllH5: getPromotions(product),
  }
}

/**
 * Calculates ids with the same formulas as `createProduct`, so that filtering products by
 * `category` or `kind` finds them. Change both places together.
 */
export const getShopCategories = (language: string) =>
  categories.map(({ name, kinds }, index) => ({
    id: index + 1,
    name: translate(name, language),
    child: kinds.map((kind, n) => ({
      id: (index + 1) * 10 + n + 1,
      name: translate(kind.name, language),
      extra: kind.picture,
    })),
  }))

/** A line of a user's cart. */
export interface CartLine {
  id: number
  uid: number
  productId: number
  /** May be the id of a variant that no longer exists. */
  variantId: number
  count: number
}

/**
 * Product, variant and quantity of each line, all for user 1. The first three can be ordered:
 * 1002, for example, is the box of 9 assorted dates. Product 2 has the variants 2001 to 2006, so
 * 2999 finds nothing. Products 121 and 122 are withdrawn, so `findProduct` refuses them although
 * their variants exist.
 */
export const createSampleCart = (): CartLine[] =>
  [
    [1, 1002, 2],
    [3, 3001, 1],
    [7, 7001, 1],
    // a variant that no longer exists
    [2, 2999, 1],
    [121, 121_001, 1],
    [122, 122_001, 2],
  ].map(([productId = 0, variantId = 0, count = 1], index) => ({ id: index + 1, uid: 1, productId, variantId, count }))
