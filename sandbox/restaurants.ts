/*
 * Creates the sample restaurants of all cities and the tree of their categories from compact text
 * tables. A row names what is typical of a restaurant; `parseRow` derives the rest, such as
 * pictures, phone numbers, opening hours and position, from its number `rid`. No random values are
 * used, so the same tables give the same restaurants on each call. Categories are parsed once when
 * the module loads, before `parseRow` can look them up. Cities without a table of their own get
 * the rows of the chains.
 */
import type { RestaurantCategory } from '../src/api/restaurant'
import { cities, type City } from './cities'
import { translate, parseTranslations, type TranslatedText } from './texts'

/** Categories on two levels, with the icons for their pictures. */
const categoryRows = `
1 Asian | آسيوي | 亚洲菜
  11 Malay | ماليزي | 马来菜 > curry-rice pot-of-food shallow-pan-of-food
  12 Indonesian | إندونيسي | 印尼菜 > shallow-pan-of-food cooked-rice oden
  13 Chinese Muslim | صيني إسلامي | 清真中餐 > steaming-bowl dumpling stuffed-flatbread
  14 Indian & Pakistani | هندي وباكستاني | 印巴菜 > curry-rice flatbread pot-of-food
  15 Thai & Japanese | تايلندي وياباني | 泰国和日本菜 > sushi bento-box fried-shrimp
2 Middle Eastern | شرق أوسطي | 中东菜
  21 Turkish | تركي | 土耳其菜 > stuffed-flatbread meat-on-bone teapot
  22 Arab | عربي | 阿拉伯菜 > shallow-pan-of-food falafel flatbread
  23 Persian | إيراني | 波斯菜 > cooked-rice meat-on-bone pot-of-food
3 Western | غربي | 西餐
  31 Burgers & fries | برغر وبطاطا | 汉堡薯条 > hamburger french-fries sandwich
  32 Steak & grill | ستيك ومشاوي | 牛排烧烤 > cut-of-meat meat-on-bone poultry-leg
  33 Pizza & pasta | بيتزا وباستا | 披萨意面 > pizza spaghetti green-salad
  34 Seafood | مأكولات بحرية | 海鲜 > lobster fried-shrimp crab
4 Cafés & sweets | مقاهٍ وحلويات | 咖啡甜品
  41 Coffee & tea | قهوة وشاي | 咖啡和茶 > hot-beverage teapot croissant
  42 Desserts | حلويات | 甜品 > shaved-ice custard shortcake
  43 Bakery | مخبز | 面包房 > croissant bagel pancakes`

/**
 * A parsed line of the table above, for either level.
 */
interface CategoryRow {
  /**
   * The digits hold the tree: one digit is an upper category, and two digits are a subcategory
   * whose first digit names its parent, so 32 belongs to 3.
   */
  id: number
  name: TranslatedText
  /**
   * Names of pictures; empty for the upper categories.
   */
  icons: string[]
}

/**
 * `trim` removes the line break at the start of the template, which would otherwise become an
 * empty row.
 */
const categories = categoryRows
  .trim()
  .split('\n')
  .map((row): CategoryRow => {
    // The indentation is skipped, the digits are the id, everything up to `>` is the names, and
    // the rest is the icons. A row without `>` still matches and has no icons. Names must not
    // contain `>`, as it ends them.
    const [, id, names = '', icons = ''] = /^\s*(\d+) ([^>]+)(?:> (.+))?$/.exec(row) ?? []
    // Splitting an empty text gives one empty string; the filter drops it, so that an upper
    // category has an empty list.
    return { id: Number(id), name: parseTranslations(names), icons: icons.split(' ').filter(Boolean) }
  })

/**
 * Builds the two levels from the flat list: ids below 10 become the parents, and each takes the
 * rows whose id divided by 10 and rounded down is its own, as 31 to 34 for 3. The picture of a
 * subcategory is its first icon, so a subcategory needs at least one.
 */
export const getRestaurantCategories = (language: string): RestaurantCategory[] =>
  categories
    .filter(({ id }) => id < 10)
    .map(({ id, name }) => ({
      id,
      name: translate(name, language),
      child: categories
        .filter(subcategory => Math.floor(subcategory.id / 10) === id)
        .map(({ id, name, icons }) => ({
          id,
          name: translate(name, language),
          extra: `/pictures/food/${icons[0]}.jpg`,
        })),
    }))

/**
 * Each row: name | local name | category | street | rating (0.0: not rated) | price or price range per person | tags of
 * the list below, and special cases
 */
const ROWS_BY_CITY: Record<number, string> = {
  2: `
Nasi Lemak Mak Limah | Nasi Lemak Mak Limah | 11 | 8 Jalan Raja Muda Musa, Kampung Baru | 4.7 | 15 | new family
Rebung & Serai | Rebung & Serai | 11 | Jalan Tanglin, Perdana Botanical Garden | 4.5 | 65 | new prayer family
Zakir & Sons Banana Leaf | ذاكر وأبناؤه | 14 | 42 Jalan Hang Kasturi, Central Market | 4.4 | 18 | new
Mee Tarik Lanzhou | 兰州拉面 | 13 | 21 Jalan Tun H S Lee, Chinatown | 4.6 | 22 | new certified
Cedars of Beirut | أرز بيروت | 22 | Level 6, Pavilion, Jalan Bukit Bintang | 4.5 | 95 | new prayer
Chicken & Rice 100% 🍗 | Nasi Ayam 100% 🍗 | 11 | 12 Jalan Alor, Bukit Bintang | 4.1 | 14 | new
Sham Palace | قصر الشام | 22 | 14 Jalan Berangan | 4.4 | 45 | family delivery
Seri Melati | Seri Melati | 11 | 139 Jalan Ampang | 4.2 | 110-160 | family parking
Uncle Musa Laksa | 穆沙叔叻沙 | 13 | 233 Jalan Tuanku Abdul Rahman | 4.3 | 17 | certified
Mughal Lane | مغل لین | 14 | 9 Jalan Telawi 3, Bangsar | 4.6 | 48 | delivery
Basil & Belacan | Basil & Belacan | 33 | 29 Jalan Kiara, Mont Kiara | 4.2 | 38 | family
Arang Burger | Arang Burger | 31 | 14 Jalan 21/22, Petaling Jaya | 4.5 | 28 | delivery
Istanbul Kebap Evi | İstanbul Kebap Evi | 21 | 55 Jalan Bukit Bintang | 4.0 | 36 | prayer
Dapur Nenda | Dapur Nenda | 11 | Starhill, 181 Jalan Bukit Bintang | 4.3 | 72 | parking
Warung Pak Budi | Warung Pak Budi | 12 | 3 Lorong Raja Muda, Chow Kit | 4.4 | 13 | family
Sushi Amanah | 寿司アマナ | 15 | Level 4, Suria KLCC | 4.1 | 58 | certified prayer
Kopi Tiga Pagi | Kopi Tiga Pagi | 41 | 88 Jalan Doraisamy | 4.5 | 12 | delivery
Cendol Kampung Baru | Cendol Kampung Baru | 42 | 27 Jalan Raja Alang | 4.8 | 7 | family
Tasik Seafood Garden | Taman Makanan Laut Tasik | 34 | 1 Jalan Kuching, Titiwangsa | 4.2 | 80 | parking family
The Ember Room | The Ember Room | 32 | 18 Persiaran Stonor | 4.7 | 145 | prayer parking
Roti John Junction | Roti John Junction | 31 | 6 Jalan Masjid India | 3.9 | 11 |
Saffron House | خانه زعفران | 23 | 22 Jalan Ceylon | 4.4 | 62 | family
Kedai Kak Ros | Kedai Kak Ros | 11 | 17 Jalan Daud, Kampung Baru | 0.0 | | quiet
Melor Bakery | Kedai Roti Melor | 43 | 5 Jalan Kemuja, Bangsar | 4.6 | 16 | delivery`,
  3: `
Usta Hamza 1970 | Usta Hamza 1970 | 21 | Kalçın Sokak 17, Eminönü | 4.5 | 650 | new family
Zeytin Sofrası | Zeytin Sofrası | 21 | Güneşlibahçe Sokak 43, Kadıköy | 4.7 | 480 | new certified
Poyraz Pide | Poyraz Pide | 43 | Büyük Karaman Caddesi 47, Fatih | 4.6 | 320 | new
Balıkçı Kemal | Balıkçı Kemal | 34 | Seyit Hasan Kuyu Sokak 1, Sultanahmet | 4.4 | 1200 | prayer
Damascus Table | مائدة دمشق | 22 | Akşemsettin Caddesi 62, Fatih | 4.5 | 390 | family
Köfteci İsmet | Köfteci İsmet | 32 | Divanyolu Caddesi 12, Sultanahmet | 4.3 | 350 |
Uyghur Lagman House | ئۇيغۇر لەغمەن ئۆيى | 13 | Beşyol Caddesi 9, Sefaköy | 4.6 | 280 | certified
Fıstık Baklava | Fıstık Baklava | 42 | Mumhane Caddesi 171, Karaköy | 4.8 | 240 | delivery
Pera Slice | Pera Slice | 33 | Asmalı Mescit Caddesi 20, Beyoğlu | 4.0 | 310 |
Galata Kahvecisi | Galata Kahvecisi | 41 | Serdar-ı Ekrem Caddesi 31, Galata | 4.4 | 180 | quiet`,
  4: `
Lantern & Pearl | الفانوس واللؤلؤ | 22 | Al Seef Street, Bur Dubai | 4.6 | 110 | new family
The Wind Tower Tea Room | شاي البراجيل | 41 | Al Fahidi Street, Bur Dubai | 4.7 | 85 | new quiet
Chacha Spice Corner | چاچا اسپائس کارنر | 14 | Al Satwa Road, Satwa | 4.5 | 35 | new
Yemeni Mandi House | بيت المندي اليمني | 22 | Al Maktoum Road, Deira | 4.6 | 60 | family parking
Garden of Shiraz | باغ شیراز | 23 | Baniyas Road, Deira Creek | 4.4 | 190 | prayer parking
Bosporus Grill | Boğaziçi Izgara | 21 | The Boulevard, Downtown | 4.5 | 130 | family
Sandbar Burgers | ساندبار | 31 | Kite Beach, Jumeirah 3 | 4.4 | 65 |
Big Plate Chicken | 大盘鸡 | 13 | Dragon Mart 2, International City | 4.3 | 55 | certified
Fish Market by the Creek | سوق السمك | 34 | Baniyas Road, Deira | 4.2 | 210 | parking
Kunafa Al Sultan | كنافة السلطان | 42 | Al Rigga Road, Deira | 4.8 | 30 | delivery`,
  5: `
Old Ma Family Paomo | 老马家泡馍 | 13 | 364 Dong Dajie, Beilin | 4.6 | 58 | new certified
Two Brothers Soup Dumplings | 兄弟灌汤包子 | 13 | 93 Beiyuanmen, Muslim Quarter | 4.5 | 42 | new
Ma Yulong Beef Noodles | 马玉龙牛肉面 | 13 | 46 Hongbu Jie, Lianhu | 4.7 | 24 | new family
Drum Tower Lamb Soup | 鼓楼羊肉汤 | 13 | 127 Xiyangshi, Muslim Quarter | 4.6 | 45 | certified
Damaishi Skewers | 大麦市烤肉 | 32 | 223 Damaishi Jie | 4.4 | 38 |
Xinjiang Yurt Kitchen | 新疆毡房餐厅 | 13 | 18 Keji Lu, Gaoxin | 4.3 | 88 | family parking
Persimmon Cake Lane | 黄桂柿子饼 | 42 | 12 Beiyuanmen, Muslim Quarter | 4.5 | 9 |
Silk Road Anatolia | İpek Yolu Anadolu | 21 | 99 Nan Dajie, Beilin | 4.2 | 120 | prayer
Eight-Treasure Tea House | 回坊八宝茶馆 | 41 | 30 Huajue Xiang | 4.4 | 32 | quiet
Aliya Bakery | 阿丽亚烤馕 | 43 | 8 Dapiyuan, Muslim Quarter | 4.6 | 6 | delivery`,
  6: `
Sate Arang Menteng | Sate Arang Menteng | 12 | Jalan Kebon Sirih 31A, Menteng | 4.6 | 95 | new family
Bakmi Haji Lim | Bakmi Haji Lim | 13 | Jalan Kiai Haji Wahid Hasyim 47 | 4.4 | 48 | new certified
Rumah Padang Uni Ratna | Rumah Padang Uni Ratna | 12 | Jalan Cipete Raya 2 | 4.7 | 85 | new family
Martabak Bulan | Martabak Bulan | 42 | Jalan Pecenongan 40 | 4.6 | 70 | delivery
Rihla Kebuli | رحلة كبولي | 22 | Jalan Matraman Raya 90 | 4.4 | 120 | prayer parking
Kopi Hujan Sore | Kopi Hujan Sore | 41 | Jalan Cipete Raya 7 | 4.7 | 28 |
Jala Muara Seafood | Jala Muara | 34 | Jalan Muara Karang 12, Pluit | 4.3 | 180 | family parking
Ramen Hikari | ラーメン光 | 15 | Jalan Gandaria Tengah 3 | 4.3 | 68 | certified`,
  7: `
Whitechapel Tandoor | وائٹ چیپل تندور | 14 | 83 Fieldgate Street, Whitechapel | 4.6 | 24 | new family
Meze Lane | مزة لين | 22 | 34 Trinity Road, Tooting | 4.5 | 28 | new
Dumpling Lantern | 灯笼饺子馆 | 13 | 44 Gerrard Street, Soho | 4.2 | 22 | new certified
Anarkali Kebabs | انارکلی کباب | 14 | 2 Umberston Street, Aldgate | 4.5 | 21 | family
Közde Ocakbaşı | Közde Ocakbaşı | 21 | 10 Arcola Street, Dalston | 4.7 | 26 |
Blue Door Diner | Blue Door Diner | 31 | Kingly Court, Carnaby Street | 4.3 | 19 | delivery
Chai Khaneh | چای‌خانه | 23 | 8 Crawford Place, Marylebone | 4.5 | 20 |
The Copper Hearth | The Copper Hearth | 32 | 316 St John Street, Islington | 4.4 | 52 | quiet`,
}

/** Restaurant chains, which have a branch in each of the other cities. The columns are the same. */
const CHAIN_ROWS = `
Bismillah Grill | مشويات بسم الله | 32 | Central Market Street | 4.4 | 30 | new family
Noor Café | مقهى نور | 41 | Station Road | 4.5 | 12 | new
Golden Crescent Noodles | 金月牛肉面 | 13 | Old Town Square | 4.3 | 18 | certified
Saffron & Sage | زعفران ومريمية | 23 | River Walk | 4.6 | 42 | prayer family
The Olive Table | مائدة الزيتون | 22 | Garden Street | 4.2 | 35 |
Sweet Medina | حلويات المدينة | 42 | Mosque Road | 4.7 | 9 | delivery`

/**
 * The keys are the words of the last column. The word `new` is missing on purpose of the lookup:
 * it sets `isNew` and yields no label.
 */
const TAGS: Record<string, TranslatedText> = {
  certified: parseTranslations('Halal certified | حلال معتمد | 清真认证'),
  family: parseTranslations('Family friendly | مناسب للعائلات | 适合家庭'),
  prayer: parseTranslations('Prayer room | مصلى | 祈祷室'),
  delivery: parseTranslations('Delivery | توصيل | 外送'),
  parking: parseTranslations('Parking | موقف سيارات | 停车位'),
  quiet: parseTranslations('Quiet corner | ركن هادئ | 安静'),
}

/**
 * Keyed by the upper category, so a new one needs an entry here to have a description.
 */
const DESCRIPTIONS: Record<number, TranslatedText> = {
  1: parseTranslations('Recipes of the house, cooked slowly. | وصفات البيت مطهوة على مهل. | 自家秘方，慢火细做。'),
  2: parseTranslations(
    'Charcoal, fresh bread and room for the whole family. | فحم وخبز طازج ومكان للعائلة كلها. | 炭火、鲜馕，全家都坐得下。',
  ),
  3: parseTranslations(
    'Everything on the grill is halal, everything else too. | كل ما على الشواية حلال، وما عداه أيضاً. | 烤架上的是清真，其他也是。',
  ),
  4: parseTranslations('Sit down for one cup, stay for three. | اجلس لفنجان وابقَ لثلاثة. | 坐下喝一杯，留下喝三杯。'),
}

/**
 * Each entry is one kind of day, with two spans where there is a break in the afternoon.
 * `parseRow` picks one by the remainder of `rid`.
 */
const OPENING_HOURS = [['08:00 - 22:00'], ['11:00 - 15:00', '18:00 - 23:00'], ['07:30 - 17:00'], ['10:00 - 23:30']]

/**
 * A restaurant with its texts in all languages; they are translated only when it is shown.
 * Restaurants rated 0.0 have empty lists and no description, so readers must cope with both.
 */
export interface Restaurant {
  /**
   * City id times 100 plus the position in its table, starting at 1.
   */
  rid: number
  city: City
  name: string
  localName: string
  /**
   * Id of a subcategory, with two digits.
   */
  category: number
  address: string
  /**
   * Text as in the table, where 0.0 means not rated.
   */
  rating: string
  /**
   * Text, because it can be a range such as 110-160; it is empty if the column is.
   */
  price?: string
  isNew: boolean
  /**
   * The name of the category comes first, then the labels of the tags.
   */
  tags: TranslatedText[]
  pictures: string[]
  phones: string[]
  /**
   * One or two spans, each as opening and closing time.
   */
  hours: string[]
  description?: TranslatedText
  latitude: number
  longitude: number
}

/**
 * Turns one row into a restaurant. The columns are read by position, so a row must keep their
 * order, and a column without a value must stay as an empty one.
 */
const parseRow = (row: string, city: City, rid: number): Restaurant => {
  const [name = '', localName = '', categoryId, street, rating = '', price, tagList = ''] = row
    .split('|')
    .map(text => text.trim())
  // An empty column gives one empty tag. It is not in `TAGS`, so `flatMap` drops it further down,
  // as it does with `new` and the unknown words.
  const tags = tagList.split(' ')
  // The row must name an existing category, since the fields below read from it without a check.
  // It should be a subcategory, as only these have icons for the pictures.
  const category = categories.find(({ id }) => id === Number(categoryId))!
  const isMinimal = rating === '0.0'
  // In radians, about 137.5 degrees from one restaurant to the next, so that neighbours in the
  // table lie in different directions from the city centre.
  const angle = rid * 2.4
  // In degrees, from 0.004 to 0.044 in nine steps. For 201 the remainder is 3, which gives 0.019.
  // Together with the angle this keeps the markers apart and close to the city.
  const distance = 0.004 + (rid % 9) * 0.005
  // Prices in Rp are written in thousands in the table, so each number gets three zeros: 95
  // becomes 95,000, and in a range both ends change. A restaurant has one to three phone numbers,
  // by the remainder of `rid` by 3; the remainders in them are raised by 2000 and 1000 so that
  // these groups have four digits. Number 201 has the remainder 1 by 4 and so the hours with a
  // break, and a restaurant of category 11 gets description 1.
  return {
    rid,
    city,
    name,
    localName,
    category: category.id,
    address: `${street}, ${city.name.en}`,
    rating,
    price: city.currency === 'Rp' ? price?.replace(/\d+/g, '$&,000') : price,
    isNew: tags.includes('new'),
    tags: isMinimal ? [] : [category.name, ...tags.flatMap(tag => TAGS[tag] ?? [])],
    // a restaurant without photos, prices and opening hours
    pictures: isMinimal ? [] : category.icons.map(thing => `/pictures/food/${thing}-${rid}.jpg`),
    phones: isMinimal
      ? []
      : Array.from(
          { length: 1 + (rid % 3) },
          (_, n) => `+${60 + city.id} ${30 + n} ${2000 + ((rid * 7919) % 8000)} ${1000 + ((rid * 104729 + n) % 9000)}`,
        ),
    hours: isMinimal ? [] : OPENING_HOURS[rid % OPENING_HOURS.length]!,
    description: isMinimal ? undefined : DESCRIPTIONS[Math.floor(category.id / 10)],
    latitude: city.latitude + Math.sin(angle) * distance,
    longitude: city.longitude + Math.cos(angle) * distance,
  }
}

/**
 * Returns new objects on each call. The first row of city 2 becomes 201 and the third of city 7
 * becomes 703, so ids stay unique with up to 99 rows for a city. A row inserted in the middle
 * shifts the ids after it, and with them the pictures, phone numbers, hours and positions; new
 * rows belong at the end.
 */
export const createSampleRestaurants = (): Restaurant[] =>
  cities.flatMap(city =>
    (ROWS_BY_CITY[city.id] ?? CHAIN_ROWS)
      .trim()
      .split('\n')
      .map((row, index) => parseRow(row, city, city.id * 100 + index + 1)),
  )
