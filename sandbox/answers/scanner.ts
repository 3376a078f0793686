/*
 * Simulates product scans: an uploaded photo becomes a scan in one in-memory array, newest first,
 * shared by all users and filtered by `uid` on each read. No status is stored; `stateOf` works it
 * out from the clock whenever a scan is read, so polling alone makes a scan advance. `record` adds
 * the product's data once the scan is complete, while `detail` and `ingredientRecord` build the
 * deeper pages from the product and ingredient tables.
 */
import { matchesSearch } from '../../src/utils/text/search'
import { ingredients } from '../ingredients'
import { ingredientRows, pictureOf, products, type Product } from '../products'
import { refuse, type Call } from '../protocol'
import { say } from '../texts'
import { pageOf, type Feature } from '../world'

/** Time before a scan starts, and its duration, in milliseconds. */
const WAITS = 600
const TAKES = 5400

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/**
 * The scan waits from `at` for `waits` milliseconds, then runs for `takes`; `stateOf` needs
 * nothing else to place it in time.
 */
interface Scan {
  taskId: string
  uid: number
  product: Product
  image: string
  at: number
  waits: number
  takes: number
  /** Why the photo cannot be analysed. */
  fault?: string
}

const short = (language: string) => language.split('-')[0]!

/** Scans of the sample account. The latest two are still running, as if started on another phone. */
const sampleScans = (): Scan[] => {
  const now = Date.now()
  // `more` is spread last so that it can replace the default times and picture. The id must exist
  // in `products`, since the `!` checks nothing at run time.
  const scan = (id: string, hoursAgo: number, more: Partial<Scan> = {}): Scan => {
    const product = products.find(product => product.id === id)!
    return { taskId: `scan-${id}`, uid: 1, product, image: pictureOf(product), at: now - hoursAgo * HOUR, waits: WAITS, takes: TAKES, ...more }
  }
  const blurred = { fault: 'The photo is blurred', image: '/pictures/packages/back-blurred.jpg' }
  // Order matters: newest first, as uploads are added. Soy sauce began 36 seconds ago but waits 20
  // minutes, so it is pending; seaweed began 72 seconds ago and runs for 20 minutes, so it starts
  // at about 5%.
  return [
    scan('soy-sauce', 0.01, { waits: 20 * MINUTE }),
    scan('seaweed', 0.02, { takes: 20 * MINUTE }),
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
 * `ran` is negative during the wait. With the default times, 3300 ms after the upload `ran` is
 * 2700 of 5400, so progress is 50. Rounding down keeps a running scan at 99 or less, and a fault
 * shows only when the full time is over.
 */
function stateOf({ at, waits, takes, fault }: Scan) {
  const ran = Date.now() - at - waits
  if (ran < 0) return { status: 'PENDING', progress: 0 }
  if (ran < takes) return { status: 'PROCESSING', progress: Math.floor((ran / takes) * 100) }
  return fault ? { status: 'FAILED', progress: 100, errorMessage: fault } : { status: 'COMPLETED', progress: 100 }
}

function record(scan: Scan, language: string) {
  const { taskId, product, image, at } = scan
  const state = stateOf(scan)
  // This is `false` until the scan completes, and spreading `false` adds no fields. `certList` is
  // an array for several certificates, but the bare item for one.
  const found = state.status === 'COMPLETED' && {
    productId: product.id,
    originName: product.printed,
    translateName: say(product.name, language),
    certList: product.certificates.length > 1 ? product.certificates : product.certificates[0],
  }
  const when = new Date(at).toISOString()
  // The date field depends on age: a scan 49 hours old gets `scanDate` and `scanCount`, one 74
  // hours old gets `createTime`.
  return { taskId, image, ...(Date.now() - at < 3 * 24 * HOUR ? { scanDate: when, scanCount: 1 } : { createTime: when }), ...state, ...found }
}

const printedIn = ({ brand, manufacturer, barcode }: Product, productName: string, script: 0 | 1) => ({
  productName,
  brandName: brand[script],
  manufacturer: manufacturer[script],
  barcode,
})

function detail(product: Product, image: string, language: string) {
  return {
    id: product.id,
    image,
    status: 'COMPLETED',
    original: printedIn(product, product.printed, 0),
    translated: printedIn(product, say(product.name, language), 1),
    showTranslated: product.language !== short(language),
    lang: short(language),
    nutrition: { nutritionFacts: product.nutrition },
    ingredientIs: ingredientRows(product, language),
  }
}

function ingredientRecord(wanted: string, language: string) {
  // A code such as `rum.zh` asks for the ingredient `rum` as printed on products whose language is
  // `zh`. If no such product lists it, the English name stands in for the printed one.
  const [code = '', print] = wanted.split('.')
  const ingredient = ingredients.get(code) ?? refuse('This ingredient is not known yet')
  const rows = products.filter(product => product.language === print).flatMap(product => product.ingredients)
  // The levels are read by position, so their order in the ingredient table must match these
  // names.
  const [healthLevel, calorieLevel, nutrientLevel, processingLevel, allergenRiskLevel] = ingredient.levels
  return {
    ingredientName: rows.find(row => row.ingredient === ingredient)?.printed ?? ingredient.name.en,
    translatedName: say(ingredient.name, language),
    halalStatus: ingredient.halalStatus,
    manuallyReviewed: ingredient.halalStatus !== 'UNKNOWN',
    shortReason: say(ingredient.short, language),
    longReason: say(ingredient.long, language),
    language: short(language),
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
    productionMethodDesc: say(ingredient.production, language),
  }
}

const scanner: Feature = world => {
  const scans = sampleScans()
  const mine = ({ uid }: Call) => scans.filter(scan => scan.uid === uid)
  // Matches a task id or a product id. When a product was scanned twice, its id finds the newer
  // scan, because the array is newest first.
  const is = (id: unknown) => (scan: Scan) => scan.taskId === id || scan.product.id === id

  /** Returns the next product that the user has not scanned yet; starts again after the last one. */
  const nextProduct = (call: Call) => {
    const known = mine(call)
    // Once all products are known, the number of scans picks one: with 20 products, 20 scans lead
    // to index 0 and 21 to index 1.
    return products.find(product => !known.some(scan => scan.product === product)) ?? products[known.length % products.length]!
  }

  return {
    // a photo whose file name starts with "blurred" cannot be analysed
    'POST v4/product/scan': call => {
      const photo = call.files.image
      const image = world.keep(photo)
      const taskId = `scan-${Date.now()}-${scans.length}`
      // `nextProduct` runs before the new scan is inserted, so the scan does not count itself as
      // known.
      scans.unshift({
        taskId,
        uid: call.uid!,
        product: nextProduct(call),
        image,
        at: Date.now(),
        waits: WAITS,
        takes: TAKES,
        fault: /^blurred/.test(photo!.name) ? 'The photo is blurred' : undefined,
      })
      return { taskId }
    },
    'GET v4/product/scan/task/status': call => record(mine(call).find(is(call.query.taskId)) ?? refuse('This scan is gone'), call.language),
    'GET v4/product/scan/list': call => {
      const typed = (call.query.keyword ?? '').trim()
      const rows = mine(call).filter(scan => {
        const { printed, name, brand, manufacturer, barcode } = scan.product
        // The names in all languages are joined, so a search works whatever language the user
        // reads.
        const text = [scan.taskId, printed, ...Object.values(name), ...brand, ...manufacturer, barcode].join(' ')
        return (!call.query.status || stateOf(scan).status === call.query.status) && matchesSearch(text, typed)
      })
      return pageOf(rows, call).list.map(scan => record(scan, call.language))
    },
    'POST product/scan/delete': call => {
      // The search runs on the shared array, not on `mine`, because `splice` needs an index into
      // that array. The `uid` test protects other users' scans, and the check for -1 stops
      // `splice` from removing the last scan.
      const place = scans.findIndex(scan => scan.uid === call.uid && is(call.body.productId)(scan))
      return place >= 0 && scans.splice(place, 1).length === 1
    },
    'GET v4/product/detail': call => {
      const { product, image } = mine(call).find(is(call.query.productId)) ?? refuse('This product is not in your history any more')
      return detail(product, image, call.language)
    },
    'GET v4/product/ingredient/detail': ({ query }) => ingredientRecord(query.ingredientCode ?? '', query.lang || 'en'),
  }
}

export default scanner
