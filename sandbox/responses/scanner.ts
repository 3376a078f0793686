/*
 * Imitates the scanning of food packages: an upload is given a product from the sample list, and
 * its analysis seems to take a few seconds. No job runs in the background; getStatus works out the
 * progress from the clock whenever a scan is read. All scans are in one array, newest first, and
 * the handlers pick out those of the caller. Product and ingredient details are then built from
 * the sample data in the requested language.
 */
import { matchesSearch } from '../../src/utils/text/search'
import { ingredients } from '../ingredients'
import { toIngredientRows, getPackagePictureUrl, products, type Product } from '../products'
import { refuse, type Call } from '../protocol'
import { translate } from '../texts'
import { paginate, type Feature } from '../world'

/** Time until a new scan starts. */
const QUEUE_MS = 600
/**
 * Together with the queue time, a new scan is finished after 6 seconds.
 */
const ANALYSIS_MS = 5400

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/**
 * Holds no status, as this follows from the start time and the two durations. Changing one of
 * these changes what later requests see.
 */
interface Scan {
  taskId: string
  uid: number
  product: Product
  image: string
  at: number
  queueMs: number
  analysisMs: number
  /** Why the photo cannot be analysed. */
  error?: string
}

const getSubtag = (language: string) => language.split('-')[0]!

/** Scans of the sample account. The latest two are still running, as if started on another phone. */
const createSampleScans = (): Scan[] => {
  const now = Date.now()
  // The id must exist among the products. The fields in more are spread last and so replace the
  // defaults.
  const scan = (id: string, hoursAgo: number, more: Partial<Scan> = {}): Scan => {
    const product = products.find(product => product.id === id)!
    return {
      taskId: `scan-${id}`,
      uid: 1,
      product,
      image: getPackagePictureUrl(product),
      at: now - hoursAgo * HOUR,
      queueMs: QUEUE_MS,
      analysisMs: ANALYSIS_MS,
      ...more,
    }
  }
  const blurred = { error: 'The photo is blurred', image: '/pictures/packages/back-blurred.jpg' }
  // Newest first, like the scans added later. The first began 36 seconds ago and waits 20 minutes,
  // so it is PENDING. The second began 72 seconds ago and is analysed for 20 minutes, so it is
  // PROCESSING at about 5%.
  return [
    scan('soy-sauce', 0.01, { queueMs: 20 * MINUTE }),
    scan('seaweed', 0.02, { analysisMs: 20 * MINUTE }),
    scan('gummies', 1),
    scan('lokum', 3),
    scan('protein-bar', 5, blurred),
    scan('biscuits', 22),
    scan('noodles', 26),
    scan('chocolate', 30),
    scan('shrimp-chips', 49),
    scan('chilli-jam', 74),
    scan('choco-cake', 98),
    scan('honey', 120),
    scan('tomato-soup', 122, blurred),
    scan('yoghurt', 150),
    scan('maamoul', 190),
    scan('rum-balls', 240),
  ]
}

/**
 * Time is counted from the end of the queue, so it is negative while the scan waits. A new scan
 * after 3300 ms has 2700 of 5400 ms behind it, which is 50%. An error shows up when the analysis
 * time is over, not before.
 */
function getStatus({ at, queueMs, analysisMs, error }: Scan) {
  const elapsed = Date.now() - at - queueMs
  if (elapsed < 0) return { status: 'PENDING', progress: 0 }
  if (elapsed < analysisMs) return { status: 'PROCESSING', progress: Math.floor((elapsed / analysisMs) * 100) }
  return error ? { status: 'FAILED', progress: 100, errorMessage: error } : { status: 'COMPLETED', progress: 100 }
}

function toScanRow(scan: Scan, language: string) {
  const { taskId, product, image, at } = scan
  const state = getStatus(scan)
  // False until the scan is completed, and spreading false adds nothing, so a running or failed
  // scan does not reveal its product. A single certificate is sent by itself, several as an array.
  const found = state.status === 'COMPLETED' && {
    productId: product.id,
    originName: product.printed,
    translateName: translate(product.name, language),
    certList: product.certificates.length > 1 ? product.certificates : product.certificates[0],
  }
  const when = new Date(at).toISOString()
  // Scans younger than three days carry scanDate and scanCount, older ones createTime. In the
  // sample the scan from 49 hours ago is of the first kind and the one from 74 hours ago of the
  // second.
  return {
    taskId,
    image,
    ...(Date.now() - at < 3 * 24 * HOUR ? { scanDate: when, scanCount: 1 } : { createTime: when }),
    ...state,
    ...found,
  }
}

/**
 * The script selects from the pairs of brand and manufacturer: 0 goes with the printed text, 1
 * with the translation.
 */
const toPackageText = ({ brand, manufacturer, barcode }: Product, productName: string, script: 0 | 1) => ({
  productName,
  brandName: brand[script],
  manufacturer: manufacturer[script],
  barcode,
})

/**
 * Sends both texts in any case; showTranslated is false when the package is already in the
 * reader's language.
 */
function toScanDetail(product: Product, image: string, language: string) {
  return {
    id: product.id,
    image,
    status: 'COMPLETED',
    original: toPackageText(product, product.printed, 0),
    translated: toPackageText(product, translate(product.name, language), 1),
    showTranslated: product.language !== getSubtag(language),
    lang: getSubtag(language),
    nutrition: { nutritionFacts: product.nutrition },
    ingredientIs: toIngredientRows(product, language),
  }
}

/**
 * Expects a code and the language of the package, joined by a dot, as in "rum.de". Without the
 * second part no product matches, and the name falls back to English.
 */
function toIngredientDetail(codeAndLanguage: string, language: string) {
  const [code = '', printedLanguage] = codeAndLanguage.split('.')
  const ingredient = ingredients.get(code) ?? refuse('This ingredient is not known yet')
  // Gathers the ingredients of all products in that language to find how this one is printed on a
  // package. The first match counts.
  const rows = products.filter(product => product.language === printedLanguage).flatMap(product => product.ingredients)
  // Taken by position, so the order here must be that of the levels in the ingredients.
  const [healthLevel, calorieLevel, nutrientLevel, processingLevel, allergenRiskLevel] = ingredient.levels
  return {
    ingredientName: rows.find(row => row.ingredient === ingredient)?.printed ?? ingredient.name.en,
    translatedName: translate(ingredient.name, language),
    halalStatus: ingredient.halalStatus,
    manuallyReviewed: ingredient.halalStatus !== 'UNKNOWN',
    shortReason: translate(ingredient.short, language),
    longReason: translate(ingredient.long, language),
    language: getSubtag(language),
    sourceCategory: ingredient.sourceCategory,
    processingMethod: ingredient.processingMethod,
    ingredientFunction: ingredient.ingredientFunction,
    alcoholContent: code === 'rum' ? 40 : code === 'cooking-wine' ? 14 : 0,
    isGmo: code === 'soybeans' || undefined,
    healthLevel,
    calorieLevel,
    nutrientLevel,
    processingLevel,
    allergenRiskLevel,
    productionMethodDesc: translate(ingredient.production, language),
  }
}

const scanner: Feature = world => {
  const scans = createSampleScans()
  const getScans = ({ uid }: Call) => scans.filter(scan => scan.uid === uid)
  // Accepts a task or a product id. If a product was scanned more than once, find returns the
  // latest scan, since new ones are put in front.
  const hasId = (id: unknown) => (scan: Scan) => scan.taskId === id || scan.product.id === id

  /** Returns the next product that the user has not scanned yet; starts again after the last one. */
  const getNextProduct = (call: Call) => {
    // Products are compared as objects, which works because scans refer to the entries of the
    // shared list. Once all are used, the number of scans chooses: with 20 products and 23 scans
    // it is index 3.
    const previousScans = getScans(call)
    return (
      products.find(product => !previousScans.some(scan => scan.product === product)) ??
      products[previousScans.length % products.length]!
    )
  }

  return {
    // a photo whose file name starts with "blurred" cannot be analysed
    'POST v4/product/scan': call => {
      const photo = call.files.image
      const image = world.storeFile(photo)
      const taskId = `scan-${Date.now()}-${scans.length}`
      // The product is chosen before the scan is inserted, so the new scan does not count as a
      // previous one.
      scans.unshift({
        taskId,
        uid: call.uid!,
        product: getNextProduct(call),
        image,
        at: Date.now(),
        queueMs: QUEUE_MS,
        analysisMs: ANALYSIS_MS,
        error: /^blurred/.test(photo!.name) ? 'The photo is blurred' : undefined,
      })
      return { taskId }
    },
    'GET v4/product/scan/task/status': call =>
      toScanRow(getScans(call).find(hasId(call.query.taskId)) ?? refuse('This scan is gone'), call.language),
    'GET v4/product/scan/list': call => {
      const typed = (call.query.keyword ?? '').trim()
      // The status is worked out at the time of the request, so the same filter can give other
      // rows a few seconds later.
      const rows = getScans(call).filter(scan => {
        const { printed, name, brand, manufacturer, barcode } = scan.product
        const text = [scan.taskId, printed, ...Object.values(name), ...brand, ...manufacturer, barcode].join(' ')
        return (!call.query.status || getStatus(scan).status === call.query.status) && matchesSearch(text, typed)
      })
      return paginate(rows, call).list.map(scan => toScanRow(scan, call.language))
    },
    'POST product/scan/delete': call => {
      const index = scans.findIndex(scan => scan.uid === call.uid && hasId(call.body.productId)(scan))
      // Without the check of the index, splice(-1, 1) would remove the last scan of the list,
      // whoever owns it. One scan is removed per call, and the result is false when none matched.
      return index >= 0 && scans.splice(index, 1).length === 1
    },
    'GET v4/product/detail': call => {
      const { product, image } =
        getScans(call).find(hasId(call.query.productId)) ?? refuse('This product is not in your history any more')
      return toScanDetail(product, image, call.language)
    },
    'GET v4/product/ingredient/detail': ({ query }) =>
      toIngredientDetail(query.ingredientCode ?? '', query.lang || 'en'),
  }
}

export default scanner
