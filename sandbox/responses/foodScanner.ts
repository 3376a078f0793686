/*
 * Simulates the analysis of food photos: packages, restaurant signs and menus. The content of a
 * picture is not looked at; after a delay, package photos get the next sample product, and the
 * other two get fixed answers. Package scans are also put into a list in memory, from which the
 * history is served with a verdict worked out from the ingredients.
 */
import { toIngredientRows, getPackagePictureUrl, products, type Product } from '../products'
import { RawResponse, refuse, type Call } from '../protocol'
import { translate, parseTranslations } from '../texts'
import { paginate, type Feature } from '../world'

/**
 * The value null for isHalal means that the dish is undecided, as with the cooking wine here; it
 * is passed on to the client as it is.
 */
const dishes = [
  {
    name: parseTranslations('Beef noodle soup | حساء نودلز باللحم البقري | 牛肉拉面'),
    method: parseTranslations('Boiled | مسلوق | 煮'),
    ingredients: parseTranslations(
      'Wheat noodles, beef, radish, coriander | نودلز القمح، لحم بقري، فجل، كزبرة | 面条、牛肉、萝卜、香菜',
    ),
    isHalal: true,
  },
  {
    name: parseTranslations('Steamed fish with ginger | سمك على البخار بالزنجبيل | 姜葱蒸鱼'),
    method: parseTranslations('Steamed | على البخار | 蒸'),
    ingredients: parseTranslations(
      'Sea bass, ginger, spring onion, soy sauce | سمك القاروص، زنجبيل، بصل أخضر، صلصة الصويا | 鲈鱼、姜、葱、酱油',
    ),
    isHalal: true,
  },
  {
    name: parseTranslations('Twice-cooked pork | لحم خنزير مطهو مرتين | 回锅肉'),
    method: parseTranslations('Stir-fried | مقلي سريعاً | 炒'),
    ingredients: parseTranslations(
      'Pork belly, leek, bean paste | بطن الخنزير، كراث، معجون الفول | 五花肉、蒜苗、豆瓣酱',
    ),
    isHalal: false,
  },
  {
    name: parseTranslations('Kung pao chicken | دجاج كونغ باو | 宫保鸡丁'),
    method: parseTranslations('Stir-fried | مقلي سريعاً | 炒'),
    ingredients: parseTranslations(
      'Chicken, peanuts, chilli, cooking wine | دجاج، فول سوداني، فلفل حار، نبيذ الطبخ | 鸡肉、花生、辣椒、料酒',
    ),
    isHalal: null,
  },
  {
    name: parseTranslations('Cucumber salad | سلطة الخيار | 拍黄瓜'),
    method: parseTranslations('Raw | نيء | 凉拌'),
    ingredients: parseTranslations(
      'Cucumber, garlic, vinegar, sesame oil | خيار، ثوم، خل، زيت السمسم | 黄瓜、大蒜、醋、芝麻油',
    ),
    isHalal: true,
  },
]
const sampleRestaurant = {
  name: parseTranslations('Ma’s Lanzhou Noodles | نودلز ما من لانتشو | 马家兰州拉面'),
  cuisine: parseTranslations('Chinese, halal | صيني حلال | 清真中餐'),
}

/** Returns the verdict of the older analysis for a whole package: 1 halal, 0 not halal, 2 unclear. */
function getVerdict({ ingredients }: Product) {
  // One HARAM ingredient decides, whatever the others are. HALAL needs all ingredients to be
  // HALAL, so a mix of HALAL and any other status gives 2. A product without ingredients gives 1,
  // because every is true for an empty list.
  const statuses = ingredients.map(({ ingredient }) => ingredient.halalStatus)
  return statuses.includes('HARAM') ? 0 : statuses.every(status => status === 'HALAL') ? 1 : 2
}
/**
 * The position is the verdict of getVerdict, so the order must stay: 0 not halal, 1 halal, 2
 * unclear.
 */
const ADVICE = [
  parseTranslations('Leave it on the shelf. | اتركه على الرف. | 建议不要购买。'),
  parseTranslations('Nothing speaks against it. | لا مانع منه. | 可以放心食用。'),
  parseTranslations('Ask the manufacturer first. | اسأل الشركة المصنعة أولاً. | 请先询问生产商。'),
]

/** An uploaded package photo or a sample. */
interface Scan {
  id: string
  uid?: number
  /**
   * The verdict is not stored with a scan but worked out from this product whenever the history is
   * read.
   */
  product: Product
  picture: string
}

const toHistoryRow = ({ id, product, picture }: Scan, language: string) => {
  const isHalal = getVerdict(product)
  // The score is picked by the verdict as well: 0 gives 5, 1 gives 98 and 2 gives 60.
  const report = {
    productName: translate(product.name, language),
    isHalal,
    ingredient: product.ingredients.map(({ ingredient }) => translate(ingredient.name, language)).join(', '),
    DeepSeekEvaluation: { halalScore: [5, 98, 60][isHalal], recommendation: translate(ADVICE[isHalal]!, language) },
  }
  // The report travels as a JSON string inside the row. The row itself carries the name as printed
  // on the package, the report the translated one.
  return { id, productImage: picture, productName: product.printed, reportJson: JSON.stringify(report) }
}

const foodScanner: Feature = world => {
  // The first eight products serve as past scans of user 1, so that this user's history is not
  // empty at the start.
  const scans = products
    .slice(0, 8)
    .map((product): Scan => ({ id: product.id, uid: 1, product, picture: getPackagePictureUrl(product) }))
  // Shared by all users: each package scan moves it on, whoever sends it.
  let nextProductIndex = 0

  /** Delays a response to simulate the analysis. */
  const withDelay = (answer: (call: Call) => unknown) => async (call: Call) => {
    // A missing picture is refused at once, before the delay.
    if (!call.files.image) refuse('No picture arrived')
    await new Promise(resolve => setTimeout(resolve, world.thinkingTime / 3))
    return answer(call)
  }

  return {
    'POST halal/v2/analyze': withDelay(({ language, uid, files }) => {
      // The remainder starts over with the first product after the last one. The counter has
      // already moved on when the id is made, so the first scan takes products[0] and is called
      // "quick-1".
      const product = products[nextProductIndex++ % products.length]!
      // Adding at the front keeps the newest scan first in the history.
      scans.unshift({ id: `quick-${nextProductIndex}`, uid, product, picture: world.storeFile(files.image) })
      return {
        original: { productName: product.printed },
        translated: { productName: translate(product.name, language) },
        ingredientItems: toIngredientRows(product, language).map(({ origin, translate, halalStatus, source }) => ({
          origin,
          translate,
          halalStatus,
          reason: source,
        })),
      }
    }),
    'POST halal/restaurant/identify': withDelay(({ language }) => ({
      ingredient: JSON.stringify({
        restaurantNameOriginal: sampleRestaurant.name.zh,
        restaurantNameTranslated: translate(sampleRestaurant.name, language),
        cuisineType: translate(sampleRestaurant.cuisine, language),
        isHalal: true,
      }),
    })),
    'POST halal/menu/translate': withDelay(({ language }) => ({
      ingredient: JSON.stringify({
        menuItems: dishes.map(({ name, method, ingredients, isHalal }) => ({
          dishName: translate(name, language),
          cookingMethod: translate(method, language),
          ingredients: translate(ingredients, language),
          isHalal,
        })),
      }),
    })),
    'GET scan/history/list': call => {
      // Scans without a uid are kept but belong to no history, so a caller without a uid gets an
      // empty list.
      const { list } = paginate(
        scans.filter(({ uid }) => uid !== undefined && uid === call.uid),
        call,
      )
      // The envelope with code and data is written out here because a RawResponse is used instead
      // of a plain value.
      return new RawResponse({ code: 200, data: { list: list.map(scan => toHistoryRow(scan, call.language)) } })
    },
  }
}

export default foodScanner
