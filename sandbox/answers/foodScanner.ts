/*
 * Simulates the analysis of food photos: the pictures are never examined, and the answers come
 * from fixed samples. Package photos walk through products in turn and are added to scans, from
 * which the history is built as reports of an older format. Photos of menus and restaurants yield
 * the same sample each time. All three uploads pass through thinking, which insists on a picture
 * and then waits.
 */
import { ingredientRows, pictureOf, products, type Product } from '../products'
import { Raw, refuse, type Call } from '../protocol'
import { say, texts } from '../texts'
import { pageOf, type Feature } from '../world'

/**
 * The menu that every photo is taken for. A null in isHalal is sent as it is and means that the
 * verdict is open.
 */
const dishes = [
  {
    name: texts('Beef noodle soup | حساء نودلز باللحم البقري | 牛肉拉面'),
    method: texts('Boiled | مسلوق | 煮'),
    ingredients: texts('Wheat noodles, beef, radish, coriander | نودلز القمح، لحم بقري، فجل، كزبرة | 面条、牛肉、萝卜、香菜'),
    isHalal: true,
  },
  {
    name: texts('Steamed fish with ginger | سمك على البخار بالزنجبيل | 姜葱蒸鱼'),
    method: texts('Steamed | على البخار | 蒸'),
    ingredients: texts('Sea bass, ginger, spring onion, soy sauce | سمك القاروص، زنجبيل، بصل أخضر، صلصة الصويا | 鲈鱼、姜、葱、酱油'),
    isHalal: true,
  },
  {
    name: texts('Twice-cooked pork | لحم خنزير مطهو مرتين | 回锅肉'),
    method: texts('Stir-fried | مقلي سريعاً | 炒'),
    ingredients: texts('Pork belly, leek, bean paste | بطن الخنزير، كراث، معجون الفول | 五花肉、蒜苗、豆瓣酱'),
    isHalal: false,
  },
  {
    name: texts('Kung pao chicken | دجاج كونغ باو | 宫保鸡丁'),
    method: texts('Stir-fried | مقلي سريعاً | 炒'),
    ingredients: texts('Chicken, peanuts, chilli, cooking wine | دجاج، فول سوداني، فلفل حار، نبيذ الطبخ | 鸡肉、花生、辣椒、料酒'),
    isHalal: null,
  },
  {
    name: texts('Cucumber salad | سلطة الخيار | 拍黄瓜'),
    method: texts('Raw | نيء | 凉拌'),
    ingredients: texts('Cucumber, garlic, vinegar, sesame oil | خيار، ثوم، خل، زيت السمسم | 黄瓜、大蒜、醋、芝麻油'),
    isHalal: true,
  },
]
const front = { name: texts('Ma’s Lanzhou Noodles | نودلز ما من لانتشو | 马家兰州拉面'), cuisine: texts('Chinese, halal | صيني حلال | 清真中餐') }

/** Returns the verdict of the older analysis for a whole package: 1 halal, 0 not halal, 2 unclear. */
function judged({ ingredients }: Product) {
  // A single HARAM gives 0, whatever else is in the list. Without one, HALAL throughout gives 1,
  // and one other status among them gives 2. An empty list counts as 1.
  const found = ingredients.map(({ ingredient }) => ingredient.halalStatus)
  return found.includes('HARAM') ? 0 : found.every(status => status === 'HALAL') ? 1 : 2
}
const ADVICE = [
  texts('Leave it on the shelf. | اتركه على الرف. | 建议不要购买。'),
  texts('Nothing speaks against it. | لا مانع منه. | 可以放心食用。'),
  texts('Ask the manufacturer first. | اسأل الشركة المصنعة أولاً. | 请先询问生产商。'),
]

/** An uploaded package photo or a sample. */
interface Scan {
  id: string
  /**
   * Missing if the upload came without a uid; such scans appear in no history.
   */
  uid?: number
  product: Product
  picture: string
}

/**
 * Texts are translated on each request, so the same scan follows the language of the caller.
 */
const formerScan = ({ id, product, picture }: Scan, language: string) => {
  // The verdict is also the index into the scores and ADVICE, whose order has to match: 2 picks 60
  // and the advice to ask the manufacturer.
  const isHalal = judged(product)
  const report = {
    productName: say(product.name, language),
    isHalal,
    ingredient: product.ingredients.map(({ ingredient }) => say(ingredient.name, language)).join(', '),
    DeepSeekEvaluation: { halalScore: [5, 98, 60][isHalal], recommendation: say(ADVICE[isHalal]!, language) },
  }
  return { id, productImage: picture, productName: product.printed, reportJson: JSON.stringify(report) }
}

const foodScanner: Feature = world => {
  // Person 1 starts with a history of the first eight products.
  const scans = products.slice(0, 8).map((product): Scan => ({ id: product.id, uid: 1, product, picture: pictureOf(product) }))
  // Shared by all callers, so successive photos get successive products.
  let next = 0

  /** Delays a response to simulate the analysis. */
  const thinking = (answer: (call: Call) => unknown) => async (call: Call) => {
    // Checked before the wait, so a form without a picture is refused at once.
    if (!call.files.image) refuse('No picture arrived')
    await new Promise(resolve => setTimeout(resolve, world.thinkingTime / 3))
    return answer(call)
  }

  return {
    'POST halal/v2/analyze': thinking(({ language, uid, files }) => {
      // Starts over at the end of products. next has already moved on when the id is made, so
      // products[0] becomes quick-1.
      const product = products[next++ % products.length]!
      scans.unshift({ id: `quick-${next}`, uid, product, picture: world.keep(files.image) })
      return {
        original: { productName: product.printed },
        translated: { productName: say(product.name, language) },
        ingredientItems: ingredientRows(product, language).map(({ origin, translate, halalStatus, source }) => ({ origin, translate, halalStatus, reason: source })),
      }
    }),
    'POST halal/restaurant/identify': thinking(({ language }) => ({
      ingredient: JSON.stringify({
        restaurantNameOriginal: front.name.zh,
        restaurantNameTranslated: say(front.name, language),
        cuisineType: say(front.cuisine, language),
        isHalal: true,
      }),
    })),
    'POST halal/menu/translate': thinking(({ language }) => ({
      ingredient: JSON.stringify({
        menuItems: dishes.map(({ name, method, ingredients, isHalal }) => ({
          dishName: say(name, language),
          cookingMethod: say(method, language),
          ingredients: say(ingredients, language),
          isHalal,
        })),
      }),
    })),
    'GET scan/history/list': call => {
      // Without the check for undefined, a caller without a uid would see all scans that were
      // uploaded without one.
      const { list } = pageOf(
        scans.filter(({ uid }) => uid !== undefined && uid === call.uid),
        call,
      )
      return new Raw({ code: 200, data: { list: list.map(scan => formerScan(scan, call.language)) } })
    },
  }
}

export default foodScanner
