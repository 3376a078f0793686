import { t } from '@/locale/translator'
import { httpRequest } from '@/utils/server/httpRequest'
import { list, number, record, text, type Infer, type Schema } from '@/utils/server/read'
import { backend, type Envelope } from '@/utils/server/backend'
import { isSignInRequired } from '@/utils/server/serverCall'
import { verdictFromNumber, verdictFromBoolean, verdictSchema } from './verdict'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'

const productNameSchema = record({}, { productName: text })

const foodIngredientSchema = record({ halalStatus: verdictSchema }, { origin: text, translate: text, reason: text })
export type QuickScanIngredient = Infer<typeof foodIngredientSchema>

const packageAnalysisSchema = record({
  original: productNameSchema,
  translated: productNameSchema,
  ingredientItems: list(foodIngredientSchema),
})

const restaurantPhotoSchema = record(
  { isHalal: verdictFromBoolean },
  { restaurantNameOriginal: text, restaurantNameTranslated: text, cuisineType: text },
)

const dishSchema = record({ isHalal: verdictFromBoolean }, { dishName: text, cookingMethod: text, ingredients: text })
export type Dish = Infer<typeof dishSchema>

const quickScanSchema = record(
  { isHalal: verdictFromNumber },
  {
    id: text,
    productImage: text,
    productName: text,
    ingredient: text,
    DeepSeekEvaluation: record({}, { halalScore: number, recommendation: text }),
  },
)
/** A package that was scanned earlier, in the history of the quick scanner. */
export type QuickScan = Infer<typeof quickScanSchema>

/** Returns undefined for invalid JSON. */
function parseJson(json: unknown): unknown {
  try {
    return JSON.parse(String(json))
  } catch {
    return undefined
  }
}

/**
 * Uploads a photo and returns what the server recognises in it. Throws if the response cannot be read, instead of
 * returning an empty result.
 */
async function uploadForAnalysis<T>(
  path: 'halal/v2/analyze' | 'halal/restaurant/identify' | 'halal/menu/translate',
  module: string,
  photo: File,
  signal: AbortSignal,
  readResult: (response: Envelope) => T | undefined,
): Promise<T> {
  const response = await backend.uploadLocalized(
    path,
    photo,
    { module },
    { fileField: 'image', signal, onLostResponse: 'repeatable' },
  )
  const result = readResult(response)
  if (result === undefined)
    throw new RefusedError((response.code !== 200 && response.msg) || t('commons.loadingFailed'))
  return result
}

/** Reads a response that contains its result as JSON text, in the field `ingredient`. */
const readJsonResult =
  <T>(schema: Schema<T>) =>
  ({ code, msg, data }: Envelope) => {
    const { ingredient } = (data ?? {}) as { ingredient?: string }
    // without a result, the server returns the reason in `msg`
    if (code !== 200 || !ingredient) throw new RefusedError(msg || t('commons.loadingFailed'))
    return schema(parseJson(ingredient))
  }

/**
 * Returns the product name and the ingredients that are printed on a package, with translations and a verdict for each
 * ingredient.
 */
export const analyzePackage = (photo: File, signal: AbortSignal) =>
  uploadForAnalysis('halal/v2/analyze', 'HALAL_SCAN', photo, signal, reply =>
    packageAnalysisSchema(reply.data ?? reply),
  )

/** Returns name and verdict of a restaurant from a photo of its front. */
export const identifyRestaurant = (photo: File, signal: AbortSignal) =>
  uploadForAnalysis(
    'halal/restaurant/identify',
    'HALAL_SCAN_RESTAURANT',
    photo,
    signal,
    readJsonResult(restaurantPhotoSchema),
  )

/** Returns the dishes on a photo of a menu; empty if it shows none. */
export const translateMenuPhoto = async (photo: File, signal: AbortSignal) =>
  (
    await uploadForAnalysis(
      'halal/menu/translate',
      'HALAL_SCAN_MENU',
      photo,
      signal,
      readJsonResult(record({ menuItems: list(dishSchema) })),
    )
  ).menuItems

const historySchema = record(
  { code: number },
  { message: text, data: record({ list: list(row => quickScanSchema(mergeReport(row))) }) },
)

/** Returns the latest quick scans of packages. */
export async function getFoodScanHistory() {
  const response = await httpRequest.get(
    '/api/front/scan/history/list',
    { page: 1, limit: 10 },
    { schema: historySchema, noAuth: true },
  )
  if (isSignInRequired(response)) throw new SignInRequiredError(response)
  const { code, message, data } = response
  if (code !== 200 || !data) throw new RefusedError(message || t('commons.loadingFailed'))
  return data.list
}

/** A scan may contain a report as JSON text, whose values are newer than the scan's own. */
function mergeReport(row: unknown) {
  const report = parseJson((row as { reportJson?: string } | null)?.reportJson)
  return row && typeof report === 'object' ? { ...row, ...report } : row
}
