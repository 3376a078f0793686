/*
 * Turns a table of text rows into tours once, when the module loads, and builds list rows and
 * detail pages from them on request. Texts stay in three languages until a request names one;
 * placeholders in braces are filled in after translation. The detail starts from the same summary
 * that a list shows and adds photos, highlights, a day-by-day plan, costs and notices. Photo
 * counts, photo sizes and the plan are calculated from the tour's id and length instead of being
 * stored, so repeated requests agree.
 */
import type { TravelProductDetail } from '../src/api/travel'
import { correspondents } from './correspondents'
import { getDrawingUrl } from './drawings'
import { places, type Place } from './places'
import { translate, parseTranslations, type TranslatedText } from './texts'

/**
 * places | category | days | price, and original price if discounted | special cases, guide's languages, tags of the
 * list below | title "closed" cannot be booked, "full" is sold out, "bare" has only the required fields.
 */
const rows = `
istanbul cappadocia | BGT | 7 | USD 1290 1520 | en ar meals prayer small | Istanbul and Cappadocia, from mosque to balloon | إسطنبول وكابادوكيا، من المسجد إلى المنطاد | 伊斯坦布尔与卡帕多奇亚
xian dunhuang | BGT | 5 | CNY 4680 | zh en meals table | Silk Road tables: Xi’an and Lanzhou | موائد طريق الحرير: شيآن ولانتشو | 丝路美食：西安和兰州
kl langkawi | FAM | 4 | MYR 2890 | en ms meals family | Malaysia for families: KL and Langkawi | ماليزيا للعائلات: كوالالمبور ولنكاوي | 马来西亚亲子游：吉隆坡和兰卡威
sarajevo mostar | IND | 6 | USD 980 1150 | en ar prayer slow | Sarajevo, Mostar and the green hills | سراييفو وموستار والتلال الخضراء | 萨拉热窝、莫斯塔尔与青山
dunhuang | FAM | 5 | USD 860 | zh ar meals tents | Silk Road by camel: dunes, caravanserais, stars | طريق الحرير على ظهور الجمال: كثبان وخانات ونجوم | 骆驼丝路：沙丘、驿站与星空
samarkand | IND | 6 | USD 1040 | en ru meals slow | Samarkand and Bukhara, blue domes by train | سمرقند وبخارى، قباب زرقاء بالقطار | 撒马尔罕与布哈拉，火车上的蓝色穹顶
makkah madinah | LGT | 10 | AED 8900 | ar en ur meals prayer guide | Umrah in comfort: Makkah and Madinah | عمرة مريحة: مكة والمدينة | 舒适副朝：麦加与麦地那
cairo | BGT | 6 | USD 890 1045 | ar en fr meals small | Cairo and the pyramids, with a felucca at sunset | القاهرة والأهرامات وفلوكة عند الغروب | 开罗与金字塔，日落三桅帆船
marrakesh | BGT | 7 | USD 1180 | fr ar en tents meals | Marrakesh, the Atlas and a night under canvas | مراكش والأطلس وليلة في الخيمة | 马拉喀什、阿特拉斯与帐篷之夜
dubai | FAM | 5 | AED 4350 5100 | en ar ur hi family meals | Dubai with children: creek, dunes and old souks | دبي مع الأطفال: الخور والكثبان والأسواق القديمة | 亲子迪拜：河湾、沙丘与老市集
petra | BGT | 8 | USD 1640 | ar en small tents | Petra, Wadi Rum and the Dead Sea | البتراء ووادي رم والبحر الميت | 佩特拉、瓦迪拉姆与死海
granada | BGT | 7 | USD 1720 | en fr ar meals prayer | Andalusia: palaces, gardens and a thousand columns | الأندلس: قصور وحدائق وألف عمود | 安达卢西亚：宫殿、花园与千柱
baku | IND | 5 | USD 790 | en ru tr slow table | Baku, burning mountains and endless tea | باكو وجبال مشتعلة وشاي لا ينتهي | 巴库：燃烧的山与喝不完的茶
tokyo | IND | 7 | USD 2280 | en ms id meals prayer | Tokyo and Fuji, halal ramen included | طوكيو وفوجي مع رامن حلال | 东京与富士山，含清真拉面
yogyakarta | FAM | 5 | USD 540 640 | id en family guide | Yogyakarta: batik, a volcano and Java coffee | يوغياكارتا: باتيك وبركان وقهوة جاوة | 日惹：蜡染、火山与爪哇咖啡
langkawi | FAM | 4 | MYR 1890 | ms en family slow | Langkawi, a different island every day | لنكاوي، جزيرة جديدة كل يوم | 兰卡威，每天一座新岛
hunza | BGT | 9 | USD 1390 | ur en small guide | Hunza in blossom, under seven thousand metres | هونزا في موسم الإزهار تحت سبعة آلاف متر | 花季洪扎，七千米雪峰下
zanzibar | IND | 8 | USD 1450 | en ar slow table | Zanzibar: spice farms and the coral coast | زنجبار: مزارع التوابل وساحل المرجان | 桑给巴尔：香料园与珊瑚海岸
muscat | IND | 6 | AED 4980 | ar en hi prayer slow | Muscat, frankincense and the green wadis | مسقط واللبان والأودية الخضراء | 马斯喀特：乳香与绿色峡谷
madinah | IND | 5 | AED 3650 | ar en ur prayer slow | A quiet week in Madinah | أسبوع هادئ في المدينة المنورة | 麦地那的静谧时光
istanbul | IND | 3 | USD 420 | en ar tr de table slow | Istanbul in a long weekend | إسطنبول في عطلة طويلة | 伊斯坦布尔长周末
istanbul | FAM | 5 | USD 760 895 | en ar family meals | Bosphorus and islands, at children’s pace | البوسفور والجزر على مهل الأطفال | 博斯普鲁斯与群岛，跟着孩子慢慢走
cappadocia | IND | 4 | USD 690 | en tr slow | Cappadocia for two | كابادوكيا لشخصين | 两人的卡帕多奇亚
xian | IND | 4 | CNY 2980 3500 | zh en table slow | Xi’an: the Muslim Quarter and the wall by bicycle | شيآن: الحي الإسلامي والسور بالدراجة | 西安：回民街与骑行城墙
kl langkawi | LGT | 7 | MYR 3290 | ms en zh meals guide | Malaysia from towers to tea hills | ماليزيا من الأبراج إلى تلال الشاي | 马来西亚：从高塔到茶山
sarajevo mostar istanbul | LGT | 10 | USD 1590 | en tr ar meals guide | Ottoman roads: Istanbul, Sarajevo, Mostar | دروب عثمانية: إسطنبول وسراييفو وموستار | 奥斯曼之路：伊斯坦布尔、萨拉热窝、莫斯塔尔
dubai muscat | LGT | 8 | AED 6200 | ar en hi meals guide | Two coasts: Dubai and Muscat | ساحلان: دبي ومسقط | 两岸之旅：迪拜与马斯喀特
cairo | LGT | 8 | USD 990 | ar en meals guide | Nile by ship, from Luxor to Aswan | النيل بالباخرة من الأقصر إلى أسوان | 乘船游尼罗河，从卢克索到阿斯旺
marrakesh | LGT | 9 | USD 1090 1280 | ar fr meals guide | Imperial cities of Morocco | المدن الملكية في المغرب | 摩洛哥皇城之旅
makkah madinah istanbul | LGT | 12 | AED 11400 | ar en tr meals prayer guide | Umrah, then Istanbul | عمرة ثم إسطنبول | 副朝之后，伊斯坦布尔
samarkand | BGT | 8 | USD 1320 | en ar ru small guide | In the steps of the scholars: Samarkand to Bukhara | على خطى العلماء: من سمرقند إلى بخارى | 追随学者足迹：撒马尔罕到布哈拉
tokyo | FAM | 8 | USD 2680 | en zh id family meals | Japan in cherry blossom, with children | اليابان في موسم الكرز مع الأطفال | 樱花季日本亲子游
yogyakarta | LGT | 6 | USD 610 | id ms en meals guide | Java by train | جاوة بالقطار | 火车游爪哇
granada | IND | 3 | USD 640 | en es slow | Granada for a weekend | غرناطة في عطلة | 格拉纳达周末
zanzibar | FAM | 7 | USD 1380 | en sw family slow | Zanzibar with buckets and spades | زنجبار بالدلاء والمجارف | 带着小桶小铲去桑给巴尔
istanbul | BGT | 5 | USD 880 | en ar full prayer meals | Ramadan evenings in Istanbul | أمسيات رمضان في إسطنبول | 伊斯坦布尔的斋月夜晚
kl | FAM | 4 | MYR 1690 | ms en full family | Eid in Kuala Lumpur | العيد في كوالالمبور | 吉隆坡开斋节
petra | IND | 4 | USD 920 1080 | ar en closed tents | A night in the rose desert | ليلة في الصحراء الوردية | 玫瑰沙漠一夜
baku | IND | 6 | USD 0 | bare | | |
hunza | LGT | 12 | USD 2140 | closed ur en guide | Karakoram Highway, end to end | طريق كاراكورام من أوله إلى آخره | 喀喇昆仑公路全程`

/**
 * Labels for the marks in the fifth column of a row. That column also holds language codes and the
 * special cases, which have no entry here and therefore produce no label.
 */
const TAGS: Record<string, TranslatedText> = {
  meals: parseTranslations('Halal meals | وجبات حلال | 清真餐食'),
  prayer: parseTranslations('Prayer stops | وقفات للصلاة | 礼拜安排'),
  small: parseTranslations('Small group of 12 | مجموعة من 12 | 12人小团'),
  family: parseTranslations('Family friendly | مناسب للعائلات | 适合家庭'),
  tents: parseTranslations('Family tents | خيام عائلية | 家庭帐篷'),
  table: parseTranslations('Cooking with locals | طبخ مع الأهالي | 与当地人下厨'),
  slow: parseTranslations('At your own pace | على مهلك | 自由节奏'),
  guide: parseTranslations('Muslim guide | مرشد مسلم | 穆斯林导游'),
}
/**
 * Decides which marks count as the guide's languages. A new code used in a row must be added here
 * too; otherwise it is dropped without an error, because it has no label either.
 */
const LANGUAGES = new Set('en ar zh ms id ur fr tr ru hi de es sw'.split(' '))

/** The user who answers questions about tours. */
const CONTACT_UID = correspondents.find(({ source }) => source === 'TRAVEL_PRODUCT')!.uid

/** The highlights of each tour: icon, title and description. */
const HIGHLIGHTS = [
  [
    'mosque',
    'Friday at the mosque | الجمعة في المسجد | 主麻日礼拜',
    'Prayer first, then a walk with a local historian. | الصلاة أولاً، ثم جولة مع مؤرخ من أهل المدينة. | 先礼拜，再与当地历史学者同行。',
  ],
  [
    'balloon',
    '{sight} | {sight} | {sight}',
    'An early start that nobody regrets, with breakfast outdoors where the day begins and a flask of tea for the way back. | انطلاقة مبكرة لا يندم عليها أحد، مع فطور في الهواء الطلق حيث يبدأ النهار وإبريق شاي لطريق العودة. | 早起绝不后悔：在一天开始的地方享用户外早餐，归途还有一壶热茶相伴。',
  ],
  [
    'food',
    'Halal at every table | حلال على كل مائدة | 每一餐都清真',
    'Kitchens that we have visited ourselves. | مطابخ زرناها بأنفسنا. | 每家厨房我们都亲自走访。',
  ],
  [
    'guide',
    'One guide all the way | مرشد واحد طوال الطريق | 全程同一位导游',
    'Someone who knows your name by noon. | شخص يعرف اسمك قبل الظهر. | 中午之前就记住你的名字。',
  ],
] as const

/**
 * Used in pairs of title and text by `itinerary`: first with welcome, onward with travel, free
 * with own, last with farewell. `morning` has no title of its own, since the name of the day's
 * first sight takes that place.
 */
const DAYS = {
  first: parseTranslations('Welcome to {place} | أهلاً بكم في {place} | 欢迎来到{place}'),
  welcome: parseTranslations(
    'We meet you at the airport. After a rest, dinner is waiting. Your room is at {hotel}. | نستقبلكم في المطار. وبعد الراحة ينتظركم العشاء. غرفتكم في {hotel}. | 机场接机，稍作休息后共进晚餐。入住{hotel}。',
  ),
  onward: parseTranslations('On to {place} | إلى {place} | 前往{place}'),
  travel: parseTranslations(
    'Half a day on the road, with a stop for tea and prayer. You stay at {hotel}. | نصف يوم على الطريق مع وقفة للشاي والصلاة. الإقامة في {hotel}. | 半日行程，途中停留喝茶与礼拜。入住{hotel}。',
  ),
  free: parseTranslations('A day of your own | يوم لكم | 自由活动'),
  own: parseTranslations(
    'Sleep long, or ask your guide for the places that stand in no book. | ناموا طويلاً، أو اسألوا المرشد عن أماكن لا تذكرها الكتب. | 睡个懒觉，或请导游带你去书上没有的地方。',
  ),
  morning: parseTranslations(
    'We set out after breakfast and are back before the evening prayer. | ننطلق بعد الفطور ونعود قبل صلاة المغرب. | 早餐后出发，昏礼前返回。',
  ),
  last: parseTranslations('Farewell breakfast | فطور الوداع | 告别早餐'),
  farewell: parseTranslations(
    'Time for last gifts; then we take you to the airport. | وقت لآخر الهدايا، ثم نوصلكم إلى المطار. | 买好最后的礼物，我们送你去机场。',
  ),
}
/**
 * `toTourDetail` fills in {nights}. `map` also passes an index and the array to
 * `parseTranslations`, which takes only the line and ignores them.
 */
const COST = {
  include: [
    '{nights} nights in 4-star hotels | {nights} ليالٍ في فنادق 4 نجوم | {nights}晚四星酒店',
    'All breakfasts and dinners, halal | كل وجبات الفطور والعشاء، حلال | 全部早餐和晚餐，均为清真',
    'Guide and entrance fees | المرشد ورسوم الدخول | 导游与门票',
    'Transfers from and to the airport | التوصيل من المطار وإليه | 机场接送',
  ].map(parseTranslations),
  exclude: ['International flights | الرحلات الدولية | 国际机票', 'Visa | التأشيرة | 签证'].map(parseTranslations),
}
/**
 * Plain texts: the limits and percentages in them are not used in any calculation here, so
 * changing one changes only what users read.
 */
const NOTICES = [
  'Your passport must be valid for six more months. | يجب أن يكون جواز السفر صالحاً لستة أشهر أخرى. | 护照有效期须在六个月以上。',
  'Free of charge to cancel until 14 days before. | الإلغاء مجاني حتى 14 يوماً قبل السفر. | 出发前14天可免费取消。',
  'Children up to 11 pay 60 percent. | يدفع الأطفال حتى 11 عاماً 60 بالمئة. | 11岁以下儿童按60%收费。',
].map(parseTranslations)

/** Numbers of photos in the albums, used in turn. */
const PHOTO_COUNTS = [24, 12, 60, 5, 18, 9, 36, 15, 7, 48]

/**
 * One parsed row. It is independent of the language and of the user; both come in when a list row
 * or detail is built.
 */
interface Tour {
  /**
   * Position of the row, starting at 1. It also selects the length of the album and the sizes of
   * its photos.
   */
  id: number
  category: string
  /**
   * Counts the days of arrival and departure, so the number of nights is one less.
   */
  days: number
  price: number
  /**
   * Undefined if the row gives a single amount, which means that there is no discount.
   */
  originalPrice?: number
  currency: string
  /**
   * Labels, language codes and special cases mixed together, in the order of the row. Each reader
   * picks out the marks it knows.
   */
  tags: string[]
  title: TranslatedText
  /**
   * In travel order and never empty. The first stop supplies the city name, slogan and product
   * code, the last one the sight in the highlights. Each key in a row must exist in `places`,
   * since a missing one is not noticed until the stop is read.
   */
  stops: Place[]
}

/**
 * Ids follow the order of the rows, and other sample data refers to them, such as the marked tours
 * 1 and 14 in `World`. Add new rows at the end; one inserted further up would shift the ids of all
 * rows below it.
 */
export const sampleTours = rows
  .trim()
  .split('\n')
  .map((row, index): Tour => {
    // The title contains the same separator as the columns, so its three translations arrive as
    // separate parts and are joined again before parsing.
    const [stops = '', category = '', days, money = '', tags = '', ...title] = row.split('|').map(part => part.trim())
    // "USD 1290 1520" gives a price of 1290 and an original price of 1520; "CNY 4680" leaves
    // `before` undefined.
    const [currency = '', price, before] = money.split(' ')
    return {
      id: index + 1,
      category,
      days: Number(days),
      price: Number(price),
      originalPrice: before ? Number(before) : undefined,
      currency,
      tags: tags.split(' '),
      title: parseTranslations(title.join('|')),
      stops: stops.split(' ').map(key => places.get(key)!),
    }
  })

/**
 * Shown to the app as the booking status DISABLED.
 */
export const isClosed = ({ tags }: Tour) => tags.includes('closed')
/**
 * A sold-out tour keeps the booking status ENABLED in `toTourRow`; only closed tours differ there.
 */
export const isFull = ({ tags }: Tour) => tags.includes('full')

/**
 * A placeholder without a value becomes an empty text, while the number 0 is kept. Because the
 * replacement is a function, a "$" in a value has no special meaning.
 */
const insertValues = (text: string, values: Record<string, string | number>) =>
  text.replace(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''))

/** Returns a tour for a list. */
export function toTourRow(tour: Tour, language: string, favorite: boolean) {
  const { id, category, days, price, originalPrice, currency, tags, title, stops } = tour
  const [first] = stops as [Place]
  const isMinimal = tags.includes('bare')
  // Spreading `false` adds nothing, so a bare tour lacks the optional keys entirely. In the
  // product code, a drawing named "istanbul" would give "IST7D6N-1" for tour 1 with its 7 days.
  return {
    id,
    productType: category,
    cityName: translate(first.name, language),
    days,
    nights: days - 1,
    currency,
    favorite,
    userId: CONTACT_UID,
    bookingStatus: isClosed(tour) ? 'DISABLED' : 'ENABLED',
    ...(!isMinimal && {
      productCode: `${first.drawing.slice(0, 3).toUpperCase()}${days}D${days - 1}N-${id}`,
      title: translate(title, language),
      subtitle: translate(first.slogan, language),
      price,
      originalPrice,
      images: [getDrawingUrl(`views/${first.drawing}`)],
      tags: tags.flatMap(mark => (TAGS[mark] ? [translate(TAGS[mark], language)] : [])),
      languages: tags.filter(mark => LANGUAGES.has(mark)),
    }),
  }
}

/**
 * Spreads the days over the stops in order, then the sights of each stop over its days. Every stop
 * needs at least one restaurant, while a stop that runs out of sights gets free days.
 */
function itinerary({ days, stops }: Tour, language: string): TravelProductDetail['itinerary'] {
  // Rounded up so that the last day still falls on an existing stop: 7 days at 2 stops give 4 and
  // 3. Rounding down to 3 would send the seventh day to a third stop. Too many stops for the days
  // would leave the final ones unvisited, as with 4 days and 3 stops, so keep rows longer than
  // that.
  const daysPerStop = Math.ceil(days / stops.length)
  return Array.from({ length: days }, (_, index) => {
    const stop = stops[Math.floor(index / daysPerStop)]!
    // Starts again at 0 on the day of arrival at each stop.
    const dayAtStop = index % daysPerStop
    const isLast = index === days - 1
    // With 5 sights over 4 days this is 2, so the days get 2, 2, 1 and 0 sights.
    const sightsPerDay = Math.ceil(stop.sights.length / daysPerStop)
    // The day of departure lists no sights, even if some would fall on it. A slice beyond the end
    // is empty, which makes the day a free one.
    const sights = isLast ? [] : stop.sights.slice(dayAtStop * sightsPerDay, (dayAtStop + 1) * sightsPerDay)

    // The default, which the conditions below may replace. Their order matters, because a day can
    // meet several: the first day is also an arrival at a stop, and must read as a welcome. In a
    // tour of 3 days with 2 stops, the last day would be an arrival too, and the farewell wins.
    // Only the texts are replaced; an arrival day still lists its sights.
    let [title, desc] = sights[0] ? [sights[0].name, DAYS.morning] : [DAYS.free, DAYS.own]
    if (dayAtStop === 0) [title, desc] = [DAYS.onward, DAYS.travel]
    if (index === 0) [title, desc] = [DAYS.first, DAYS.welcome]
    if (isLast) [title, desc] = [DAYS.last, DAYS.farewell]
    const values = { place: translate(stop.name, language), hotel: stop.hotel }
    const description = insertValues(translate(desc, language), values)

    // Rotates by the day of the tour, not the day at the stop. With 3 restaurants, the fifth day
    // (index 4) uses the second one.
    const table = stop.restaurants[index % stop.restaurants.length]!
    const breakfast = { type: 'breakfast', restaurant: stop.hotel }
    const dinner = { type: 'dinner', restaurant: table.name, cuisine: translate(table.cuisine, language) }
    // There is no breakfast on the day of arrival and no dinner on the day of departure. The
    // second, fifth and eighth days, and so on, have their text wrapped in HTML.
    return {
      title: insertValues(translate(title, language), values),
      // some of these texts contain HTML
      desc: index % 3 === 1 ? `<p>${description}</p>` : description,
      attractions: sights.map(({ name, hours }) => ({ name: translate(name, language), duration: `${hours} h` })),
      meals: [...(index ? [breakfast] : []), ...(isLast ? [] : [dinner])],
    }
  })
}

/** Sizes of the photos in an album, used in turn. */
const PHOTO_SIZES = ['900x700', '600x800', '800x800', '1000x560', '560x1000', '1200x400', '720x900']
/**
 * Tour 1 has 12 photos, tour 10 has 24. The photos take turns among the stops. Sizes advance by 5
 * in a list of 7, so any seven successive photos have seven different sizes; tour 1 begins with
 * 600x800, 720x900 and 560x1000. A list whose length is a multiple of 5 would repeat far sooner.
 */
const getAlbum = ({ id, stops }: Tour) =>
  Array.from(
    { length: PHOTO_COUNTS[id % PHOTO_COUNTS.length]! },
    (_, n) =>
      `/pictures/album/${stops[n % stops.length]!.drawing}~${n}~${PHOTO_SIZES[(n * 5 + id) % PHOTO_SIZES.length]}.jpg`,
  )

export function toTourDetail(tour: Tour, language: string, favorite: boolean) {
  const summary = toTourRow(tour, language, favorite)
  // A bare tour has the same few fields here as in a list. Returning early also guarantees that
  // `summary.images` exists below.
  if (tour.tags.includes('bare')) return summary
  // The last stop must have at least one sight. Its name becomes the title of the balloon
  // highlight.
  const sight = translate(tour.stops.at(-1)!.sights[0]!.name, language)
  // A tour of 7 days reads "6 nights". Texts without a placeholder pass through unchanged.
  const toTexts = (rows: TranslatedText[]) =>
    rows.map(row => insertValues(translate(row, language), { nights: tour.days - 1 }))
  // The picture from the list stays first and stands in for the album's first photo, so tour 1 has
  // 1 + 11 = 12 images.
  return {
    ...summary,
    images: [...summary.images!, ...getAlbum(tour).slice(1)],
    highlights: HIGHLIGHTS.map(([icon, title, desc]) => ({
      icon,
      title: insertValues(translate(parseTranslations(title), language), { sight }),
      desc: translate(parseTranslations(desc), language),
    })),
    itinerary: itinerary(tour, language),
    cost: { include: toTexts(COST.include), exclude: toTexts(COST.exclude) },
    notices: toTexts(NOTICES),
  }
}
