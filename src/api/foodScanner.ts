import { t } from '@/locale/translator'
import { httpRequest } from '@/utils/server/httpRequest'
import { list, number, record, text, type Read, type Reader } from '@/utils/server/read'
import { backend, type Envelope } from '@/utils/server/backend'
import { isSignInRequired } from '@/utils/server/serverCall'
import { verdictFromNumber, verdictFromBoolean, verdict } from './verdict'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'

const productName = record({}, { productName: text })

const foodIngredient = record({ halalStatus: verdict }, { origin: text, translate: text, reason: text })
export type FoodIngredient = Read<typeof foodIngredient>

const analysis = record({ original: productName, translated: productName, ingredientItems: list(foodIngredient) })

const restaurantFront = record({ isHalal: verdictFromBoolean }, { restaurantNameOriginal: text, restaurantNameTranslated: text, cuisineType: text })

const dish = record({ isHalal: verdictFromBoolean }, { dishName: text, cookingMethod: text, ingredients: text })
export type Dish = Read<typeof dish>

const formerScan = record(
  { isHalal: verdictFromNumber },
  { id: text, productImage: text, productName: text, ingredient: text, DeepSeekEvaluation: record({}, { halalScore: number, recommendation: text }) },
)
export type FoodScanRecord = Read<typeof formerScan>

/** Parses a record that was sent as JSON text. */
function parsed(json: unknown): unknown {
  try {
    return JSON.parse(String(json))
  } catch {
    return undefined
  }
}

/** Each photo is recognised separately. An unreadable response throws an error instead of returning an empty result. */
async function recognise<T>(
  path: 'halal/v2/analyze' | 'halal/restaurant/identify' | 'halal/menu/translate',
  module: string,
  photo: File,
  signal: AbortSignal,
  read: (reply: Envelope) => T | undefined,
): Promise<T> {
  const reply = await backend.uploadLocalized(path, photo, { module }, { fileField: 'image', signal, onLostResponse: 'repeatable' })
  const found = read(reply)
  if (found === undefined) throw new RefusedError((reply.code !== 200 && reply.msg) || t('commons.loadingFailed'))
  return found
}

const inJson =
  <T>(reader: Reader<T>) =>
  ({ code, msg, data }: Envelope) => {
    const { ingredient } = (data ?? {}) as { ingredient?: string }
    // without a result, the server returns the reason in `msg`
    if (code !== 200 || !ingredient) throw new RefusedError(msg || t('commons.loadingFailed'))
    return reader(parsed(ingredient))
  }

export const analyzePackage = (photo: File, signal: AbortSignal) => recognise('halal/v2/analyze', 'HALAL_SCAN', photo, signal, reply => analysis(reply.data ?? reply))

export const identifyRestaurant = (photo: File, signal: AbortSignal) => recognise('halal/restaurant/identify', 'HALAL_SCAN_RESTAURANT', photo, signal, inJson(restaurantFront))

/** Returns the dishes of a menu; empty if the photo shows no menu. */
export const translateMenuPhoto = async (photo: File, signal: AbortSignal) =>
  (await recognise('halal/menu/translate', 'HALAL_SCAN_MENU', photo, signal, inJson(record({ menuItems: list(dish) })))).menuItems

const history = record({ code: number }, { message: text, data: record({ list: list(row => formerScan(withReport(row))) }) })

/** Returns the latest quick scans. Values in a scan's report take precedence over those in its row. */
export async function getFoodScanHistory() {
  const answer = await httpRequest.get('/api/front/scan/history/list', { page: 1, limit: 10 }, { read: history, noAuth: true })
  if (isSignInRequired(answer)) throw new SignInRequiredError(answer)
  const { code, message, data } = answer
  if (code !== 200 || !data) throw new RefusedError(message || t('commons.loadingFailed'))
  return data.list
}

function withReport(row: unknown) {
  const report = parsed((row as { reportJson?: string } | null)?.reportJson)
  return row && typeof report === 'object' ? { ...row, ...report } : row
}
