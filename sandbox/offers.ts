/*
 * Holds sample bulk products as a compact text table, parses it into offers, and turns an offer
 * into the product format of the trade API for one language. createSampleOffers splits each row
 * into cells and sorts the words of the terms cell into notes, certificates, patents and
 * customization. An Offer keeps its texts in all their languages, so the language is chosen only
 * when toOfferRow or toOfferDetail runs. toOfferDetail builds on toOfferRow and replaces its empty
 * picture lists. Favourites and follows are not stored here: the caller passes them in.
 */
import type { TradeProduct } from '../src/api/trade'
import { companies, toOwnerFields, type Company } from './companies'
import { getDrawingUrl } from './drawings'
import { translate, parseTranslations, type TranslatedText } from './texts'

/** A product that a company sells in bulk. */
export interface Offer {
  /**
   * Counted up from 8001 in row order, so a row inserted in the middle shifts the ids of the rows
   * below it, while one added at the end changes none.
   */
  id: number
  company: Company
  name: TranslatedText
  notes: TranslatedText[]
  /**
   * One of STEPS, NEGOTIABLE, RANGE and SINGLE, or an empty string for a row whose price is
   * "none".
   */
  priceType: string
  currency: string
  /**
   * The numbers as text, just as the row writes them: none for "ask", one for a single price, two
   * for a range or steps, the lower one first.
   */
  prices: string[]
  minOrder: string
  unit: string
  certification: string[]
  patent: string[]
  customization?: string
  image: string
  /** The supplier's photos. Without them, the details show the company's other products. */
  photos?: { slider: string[]; detail: string[] }
}

/**
 * Each row: company code of companies.ts | price: one, from - to, "steps" or "ask" | minimum order | customization,
 * certificates, patents and notes | drawing | product
 */
const rows = `
oasis | USD 4.2 - 5 | 240 piece | Organic Halal natural ship | offers/acacia-honey | Raw acacia honey, 500 g jars | عسل أكاسيا خام، برطمان 500 غ | 生槐花蜜 500 克
crescent | EUR 1.85 | 500 set | OEM design label sample | offers/rose-soap | Rose soap and lotion for hotels | صابون ولوشن الورد للفنادق | 酒店玫瑰皂液与润肤露
tayba | USD 10 - 20 | 2 ton | Halal HACCP cold papers | offers/lamb | Halal lamb, chilled, whole cuts | لحم غنم حلال مبرّد، قطع كاملة | 清真冰鲜羊肉，整块
hualin | ask | 10000 piece | ODM ISO9001 label ship | offers/cartons | Shipping cartons, five layers, printed | كراتين شحن مطبوعة من خمس طبقات | 五层印刷瓦楞纸箱
farouk | USD 14.5 | 200 set | hand sample | offers/teapot | Blue tea set for six | طقم شاي أزرق لستة | 六人青花茶具
noor | MYR 3.4 - 4.1 | 100 carton | Halal natural papers | offers/coconut-milk | Coconut milk, 400 ml | حليب جوز الهند 400 مل | 椰浆 400 毫升
qureshi | USD 980 - 1150 | 5 ton | Halal ISO_22000 papers ship | offers/basmati | Basmati 1121, aged one year | بسمتي 1121 معتّق سنة | 1121 巴斯马蒂米，陈化一年
kairui | USD 12800 | 1 set | CE utility SUPPORT engineer spare | offers/packing-machine | Pouch packing machine, 60 a minute | آلة تعبئة أكياس، 60 في الدقيقة | 袋装包装机，每分钟 60 包
souza | USD 1.95 | 12 ton | Halal HACCP cold papers | offers/chicken | Whole chicken, frozen, 1,100 g | دجاج كامل مجمّد 1100 غ | 冷冻整鸡 1100 克
gayo | USD 6.8 - 9.2 | 60 kg | Organic Halal sample papers | offers/coffee | Gayo Arabica, green beans | بن أرابيكا غايو أخضر | 加幼阿拉比卡生豆
weber | EUR 8900 | 1 piece | CE engineer spare | offers/bread-oven | Deck oven with two doors | فرن بطابقين للمخابز | 双层面包烤箱
oasis | AED 38 - 55 | 200 box | OEM Halal label ship | goods/dates-mixed | Filled dates, nine kinds in a box | تمر محشو، تسعة أنواع في العلبة | 九味夹心椰枣礼盒
kannauj | USD 7.5 | 300 piece | Halal hand sample | goods/attar-oud | Oud attar, 12 ml, without alcohol | عطر عود 12 مل بلا كحول | 无酒精沉香油 12 毫升
jerash | USD 8.4 | 120 case | Organic Halal natural papers | goods/olive-oil | Extra virgin olive oil, 500 ml | زيت زيتون بكر ممتاز 500 مل | 特级初榨橄榄油 500 毫升
rangpur | USD 9.5 - 14 | 100 piece | SUPPORT hand label | goods/prayer-mat-green | Prayer rug, woven, with your pattern | سجادة صلاة منسوجة بنقشتك | 可定制图案织毯
hualin | CNY 0.42 | 5000 piece | OEM utility label sample | offers/pouches | Coffee pouches with a valve, 250 g | أكياس قهوة بصمّام 250 غ | 带气阀咖啡袋 250 克
kaya | USD 7.2 | 1 ton | Halal BRC natural ship | goods/roasted-nuts | Roasted hazelnuts, 11–13 mm | بندق محمص 11–13 مم | 烤榛子 11–13 毫米
alnoor | USD 28 | 100 carton | Halal ship | offers/tomato-paste | Tomato paste, 24 tins of 400 g | معجون طماطم، 24 علبة من 400 غ | 番茄酱 400 克 24 罐
weber | EUR 1450 - 2300 | 1 piece | CE engineer spare | offers/dough-mixer | Dough mixer, 20 to 60 litres | عجانة من 20 إلى 60 لترًا | 和面机 20–60 升
aisyah | MYR 6.9 | 48 piece | Halal hand sample | offers/chilli-paste | Sambal after grandmother’s recipe | سامبال بوصفة الجدة | 外婆配方参巴酱
tifaouine | MAD 95 | 200 piece | Organic hand papers | goods/rose-water | Rose water from Kelaat M’Gouna | ماء ورد من قلعة مكونة | 凯拉姆古纳玫瑰水
kairui | USD 21500 - 34000 | 1 set | CE invention engineer spare | offers/bottle-filler | Bottle filler with four to twelve heads | آلة تعبئة زجاجات بأربعة إلى اثني عشر رأسًا | 4–12 头灌装机
crescent | EUR 1.2 | 1000 piece | Organic hand label | goods/olive-soap | Olive and laurel soap, 100 g | صابون زيتون وغار 100 غ | 橄榄月桂皂 100 克
noodles | CNY 4.8 | 300 carton | Halal HACCP ship | packages/noodles | Dried noodles, spicy | نودلز مجففة حارة | 辣味干拌面
hualin | steps USD 0.06 - 0.09 | 20000 piece | OEM label sample | offers/paper-cups | Paper cups with lids, 350 ml | أكواب ورقية بأغطية 350 مل | 带盖纸杯 350 毫升
qureshi | USD 5.6 | 400 piece | Halal label ship | offers/rice-sack | Rice for shops, 5 kg bags | أرز للمتاجر، أكياس 5 كغ | 零售大米 5 公斤
oasis | ask | 500 box | Halal Organic natural | goods/dates-plain | Medjool dates, this year’s harvest | تمر مجهول من محصول هذا العام | 当年新收帝王椰枣
zainab | USD 3.1 - 4 | 1 barrel | Organic hand natural | offers/shampoo | Shea shampoo and conditioner | شامبو وبلسم الشيا | 乳木果洗发护发
gayo | USD 4.5 | 100 pack | Halal label sample | goods/cardamom-coffee | Coffee with cardamom, ground | قهوة بالهيل مطحونة | 豆蔻研磨咖啡
tayba | SAR 22 | 60 carton | HACCP cold | offers/fish | Red Sea bream, fresh | دنيس البحر الأحمر طازج | 红海鲷鱼，鲜品
wolfberry | CNY 68 - 92 | 50 kg | Organic Halal natural sample | offers/grapes | Raisins and wolfberries | زبيب وتوت ذئبي | 葡萄干与枸杞
rangpur | USD 3.8 | 300 piece | SUPPORT hand | goods/hijab-rose | Cotton scarves, rose tones | أوشحة قطنية بدرجات الورد | 玫瑰色系棉质头巾
weber | ask | 1 piece | CE ISO9001 engineer spare | offers/coffee-roaster | Coffee roaster, 15 kg, overhauled | محمصة بن 15 كغ مجددة | 15 公斤咖啡烘焙机（翻新）
alnoor | USD 640 | 10 ton | Halal papers ship | offers/sugar | White sugar, 50 kg bags | سكر أبيض، أكياس 50 كغ | 白砂糖 50 公斤袋装
jerash | USD 2.9 | 200 case | Halal natural | offers/olives | Green olives in jars | زيتون أخضر في برطمانات | 罐装青橄榄
kannauj | USD 7.5 | 300 piece | Halal hand sample | goods/attar-rose | Rose attar, 12 ml | عطر ورد 12 مل | 玫瑰香油 12 毫升
farouk | USD 1.6 - 1.9 | 500 carton | Halal ship | offers/peanut-butter | Peanut butter, smooth | زبدة فول سوداني ناعمة | 顺滑花生酱
hualin | USD 1.1 - 2.4 | 1000 piece | ODM design label sample | offers/gift-boxes | Gift boxes with ribbon | علب هدايا بشريط | 丝带礼盒
noor | MYR 5.2 | 80 carton | Halal ship | offers/pineapple | Pineapple rings in juice | حلقات أناناس في عصيرها | 原汁菠萝圈
tifaouine | EUR 6.4 | 100 piece | Organic hand | goods/lavender-soap | Lavender soap with argan | صابون لافندر بالأركان | 阿甘薰衣草皂
oasis | AED 46 | 200 box | OEM Halal label | goods/dates-pistachio | Dates with pistachio | تمر بالفستق | 开心果夹心椰枣
aisyah | MYR 9.5 | 60 pack | Halal hand | goods/dried-mango | Dried mango, nothing else | مانجو مجفف لا غير | 纯芒果干
kaya | USD 5.4 | 200 case | Halal natural sample | goods/sesame-paste | Tahini from whole sesame | طحينة من السمسم الكامل | 全芝麻酱
qureshi | steps USD 700 - 820 | 20 ton | Halal papers | offers/rice-cartons | Long-grain rice in cartons | أرز طويل الحبة في كراتين | 箱装长粒米
wolfberry | CNY 5.6 | 5 ton | HACCP ship | offers/garlic | Garlic, 5.5 cm, in cartons | ثوم 5.5 سم في كراتين | 大蒜 5.5 厘米，箱装
rangpur | USD 11 | 100 piece | SUPPORT hand | goods/prayer-mat-blue | Prayer rug for travellers | سجادة صلاة للمسافرين | 旅行礼拜毯
tifaouine | MAD 38 - 52 | 120 pack | Organic natural | goods/mint-tea | Mint tea in tins | شاي بالنعناع في علب | 罐装薄荷茶
souza | USD 265 | 25 ton | papers ship | offers/corn | Sweet corn in tins | ذرة حلوة معلّبة | 甜玉米罐头
crescent | EUR 3.6 | 240 piece | Halal hand label | goods/attar-musk | Musk body oil | زيت مسك للجسم | 麝香身体油
hualin | CNY 1.9 - 3.2 | 3000 piece | SUPPORT label | offers/glass-jars | Glass jars with lids, 220 ml | برطمانات زجاجية بأغطية 220 مل | 220 毫升带盖玻璃罐
noodles | CNY 210 | 2 ton | Halal ship | offers/flour | Noodle flour, 25 kg | طحين النودلز 25 كغ | 面条专用粉 25 公斤
alnoor | USD 31 | 80 carton | Halal natural ship | offers/mango | Mango pulp in tins | لب مانجو معلّب | 芒果浆罐头
kaya | EUR 4.9 | 300 piece | Halal label | goods/pomegranate-syrup | Pomegranate molasses, 350 ml | دبس رمان 350 مل | 石榴糖浆 350 毫升
rangpur | USD 3.8 | 300 piece | SUPPORT hand | goods/hijab-blue | Cotton scarves, blue tones | أوشحة قطنية بدرجات الأزرق | 蓝色系棉质头巾
gayo | USD 2.2 | 200 pack | Halal sample | goods/black-tea | Black tea from Java | شاي أسود من جاوة | 爪哇红茶
aisyah | MYR 11 | 48 piece | Halal hand | packages/biscuits | Coconut biscuits | بسكويت جوز الهند | 椰子饼干
zainab | ask | | hand natural | | Raw shea butter & black soap | زبدة شيا خام وصابون أسود | 生乳木果油与黑皂
farouk | NGN 0 | 1 crate | ship | goods/rice | Rice, mixed bags, 100% sold as seen | أرز منوّع يُباع كما هو 100% | 混装大米，100% 现状出售
rahmah | 85 | 1 box | Halal hand | goods/chocolate-dates | Chocolate dates for weddings | تمر بالشوكولاتة للأعراس | 婚礼巧克力椰枣
kairui | none | 1 piece | engineer | | Spare parts | قطع غيار | 备件`

/**
 * Each key is a word of the terms cell that stands for a whole sentence. A matching word adds its
 * sentence to the notes and is also kept out of the certificates, so removing a key that rows
 * still use would turn the word into a certificate.
 */
const NOTES: Record<string, TranslatedText> = {
  natural: parseTranslations('Nothing is added to it. | بلا أي إضافات. | 无任何添加。'),
  ship: parseTranslations('It leaves our port within ten days. | يغادر ميناءنا خلال عشرة أيام. | 十日内离港。'),
  label: parseTranslations('We print your own label. | نطبع علامتك التجارية. | 可印贵方品牌。'),
  sample: parseTranslations('A sample is with you in five days. | تصلك العينة خلال خمسة أيام. | 样品五日内送达。'),
  cold: parseTranslations('Kept cold from our door to yours. | مبرّد من بابنا إلى بابك. | 全程冷链，门到门。'),
  papers: parseTranslations('The certificate travels with every batch. | ترافق الشهادة كل شحنة. | 每批货物均附证书。'),
  hand: parseTranslations(
    'Made by hand, so that no two are quite alike. | صُنع يدويًا، فلا تتطابق قطعتان تمامًا. | 手工制作，件件略有不同。',
  ),
  engineer: parseTranslations(
    'An engineer sets it up and shows how it works. | يركّبها مهندس ويشرح طريقة عملها. | 工程师上门安装并培训。',
  ),
  spare: parseTranslations('Spare parts for fifteen years. | قطع غيار لخمسة عشر عامًا. | 十五年备件供应。'),
}
/**
 * Currencies without an entry, such as MYR or AED in the rows, get an empty symbol from
 * toOfferRow.
 */
const CURRENCY_SIGNS: Record<string, string> = { USD: '$', EUR: '€', CNY: '¥', NGN: '₦' }
/**
 * These words and those in PATENTS are matched exactly, including case. A word that is in neither
 * list nor in NOTES counts as a certificate, so any other new word has to be added to one of them.
 */
const CUSTOMIZATIONS = ['NONE', 'SUPPORT', 'OEM', 'ODM', 'OEM_ODM']
const PATENTS = ['design', 'invention', 'utility']

export const createSampleOffers = (): Offer[] =>
  rows
    .trim()
    .split('\n')
    .map((row, index) => {
      // The first five cells have fixed places, so an empty cell must keep its separators, as in
      // the row for shea butter. All that follows is the product name, whose translations use the
      // same separator; they are joined with it again and left to parseTranslations.
      const [code = '', price = '', minimum = '', termList = '', image, ...name] = row
        .split('|')
        .map(part => part.trim())
      // "240 piece" becomes "240" and "piece". An empty cell splits into one empty string, so the
      // unit falls back to its default.
      const [minOrder = '', unit = ''] = minimum.split(' ')
      // Words are separated by single spaces, which is why a certificate with a space is written
      // with an underscore: ISO_22000 is turned into "ISO 22000" below.
      const terms = termList.split(' ')
      // Finds digits and points only, so "USD 6.8 - 9.2" gives "6.8" and "9.2". Without a number,
      // match returns null, hence the empty list for "ask" and "none".
      const prices = price.match(/[\d.]+/g) ?? []
      // The check for "steps" has to come before the count, since "steps USD 0.06 - 0.09" also
      // holds two numbers and would pass for a range. A lone "85" becomes SINGLE with an empty
      // currency. The terms "CE utility SUPPORT engineer spare" yield the certificate CE, the
      // patent utility, the customization SUPPORT and two notes. The company code must exist in
      // companies, as the lookup is asserted, not checked.
      return {
        id: 8001 + index,
        company: companies.find(company => company.code === code)!,
        name: parseTranslations(name.join('|')),
        notes: terms.flatMap(term => NOTES[term] ?? []),
        priceType: price.startsWith('steps')
          ? 'STEPS'
          : price === 'ask'
            ? 'NEGOTIABLE'
            : price === 'none'
              ? ''
              : prices.length > 1
                ? 'RANGE'
                : 'SINGLE',
        currency: /[A-Z]{3}/.exec(price)?.[0] ?? '',
        prices,
        minOrder,
        unit,
        certification: terms
          .filter(term => !NOTES[term] && ![...CUSTOMIZATIONS, ...PATENTS].includes(term))
          .map(term => term.replace('_', ' ')),
        patent: terms.filter(term => PATENTS.includes(term)),
        customization: terms.find(term => CUSTOMIZATIONS.includes(term)),
        image: image ? getDrawingUrl(image as Parameters<typeof getDrawingUrl>[0]) : '',
      }
    })

/**
 * One text serves OEM, ODM and OEM_ODM alike; toOfferRow recognizes them by their first letter.
 */
const OEM_TEXT = parseTranslations('With your name and your packaging | باسمك وتغليفك | 可贴牌并定制包装')

/** Returns an offer for a list. */
export function toOfferRow(offer: Offer, language: string, isFavorite: boolean): TradeProduct {
  const {
    id,
    company,
    name,
    notes,
    priceType,
    currency,
    prices,
    minOrder,
    unit,
    certification,
    patent,
    customization,
    image,
  } = offer
  // The owner's fields are spread early, so a field set below them wins over one of the same name.
  // Notes are whole sentences, joined with a space except in Chinese, which puts none between
  // sentences. With a single price maxPrice is undefined, and with "ask" minPrice is too. NONE and
  // SUPPORT do not start with O and so leave oemRequirement undefined.
  return {
    id,
    ...toOwnerFields(company, language),
    destinationCountry: company.country,
    name: translate(name, language),
    description: notes.map(note => translate(note, language)).join(language.startsWith('zh') ? '' : ' '),
    priceType: priceType as TradeProduct['priceType'],
    currencyCode: currency,
    currencySymbol: CURRENCY_SIGNS[currency] ?? '',
    minPrice: prices[0],
    maxPrice: prices[1],
    minOrder,
    unit,
    certification,
    patent,
    oemRequirement: customization?.startsWith('O') ? translate(OEM_TEXT, language) : undefined,
    mainImage: image,
    sliderImages: [],
    detailImages: [],
    favorite: isFavorite,
  }
}

/** Returns an offer's details, with pictures of the company's other products. */
export function toOfferDetail(
  offer: Offer,
  others: Offer[],
  language: string,
  isFavorite: boolean,
  isFollowed: boolean,
): TradeProduct {
  // The offer's own picture comes first, then the others in the order given. An empty image
  // becomes an empty list, which flatMap drops. The caller has to leave the offer itself out of
  // the others, or its picture appears twice.
  const pictures = [offer, ...others].flatMap(({ image }) => image || [])
  // toOfferRow has to be spread first, because it sets both picture lists to empty. The offer's
  // photos win even if a list is empty, since ?? replaces only null and undefined. Otherwise an
  // offer with a picture and five others with pictures shows three in the slider and four in the
  // details; one without a picture shows none, whatever the others have. The region name comes
  // from the country code, so "MY" reads "Malaysia" in English.
  return {
    ...toOfferRow(offer, language, isFavorite),
    originPlace: new Intl.DisplayNames([language], { type: 'region' }).of(offer.company.country),
    follow: isFollowed,
    sliderImages: offer.photos?.slider ?? (offer.image ? pictures.slice(0, 3) : []),
    detailImages: offer.photos?.detail ?? (offer.image ? pictures.slice(0, 4) : []),
  }
}
