import { detectAppLanguage } from '@/locale/language'
import { t } from '@/locale/translator'
import {
  nonBlankText,
  flag,
  list,
  milliseconds,
  number,
  withDefault,
  page as pageOf,
  record,
  text,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { verdictSchema } from './verdict'
import { RefusedError } from '@/utils/server/errors'

/** Reads the codes of the certification marks on a package. A single code is sent without a list. */
const certificateCodesSchema = (value: unknown) => list(text)(Array.isArray(value) || !value ? value : [value])

/** The analysis of a package photo, which runs on the server. */
const scanTaskSchema = record(
  { certList: certificateCodesSchema },
  {
    taskId: text,
    /** From `getTaskStatus`, only "COMPLETED" and "FAILED" mean finished. For the history, see `toScanStatus`. */
    status: text,
    /** Progress of the analysis in percent. */
    progress: number,
    productId: text,
    image: text,
    /** The name printed on the package. */
    originName: text,
    /** The name in the user's language. */
    translateName: text,
    failReason: text,
    errorMessage: text,
    result: record({}, { id: text, errorMessage: text }),
    resultId: text,
    scanDate: milliseconds,
    createTime: milliseconds,
  },
)
export type ScanTask = Infer<typeof scanTaskSchema>

/** The status of an analysis. "PENDING" means that it has not started yet, or that the server's status is unknown. */
export type ScanStatus = 'COMPLETED' | 'PROCESSING' | 'PENDING' | 'FAILED'

const SCAN_STATUSES: Record<string, ScanStatus> = {
  PENDING: 'PENDING',
  COMPLETED: 'COMPLETED',
  SUCCEED: 'COMPLETED',
  PROCESSING: 'PROCESSING',
  IN_PROGRESS: 'PROCESSING',
  ANALYZING: 'PROCESSING',
  FAILED: 'FAILED',
}

const toScanStatus = (value: unknown): ScanStatus => SCAN_STATUSES[String(value)] ?? 'PENDING'

/** A scanned package in the user's history. */
export interface ScanRecord {
  taskId: string
  /** The same as `taskId` if the server sends no product id. */
  productId: string
  status: ScanStatus
  image: string
  originName: string
  translateName: string
  certList: string[]
  errorMessage?: string
  /** In milliseconds. */
  scannedAt?: number
}

const scanRecordSchema: Schema<ScanRecord> = value => {
  const {
    taskId,
    productId,
    status,
    image = '',
    originName = '',
    translateName = '',
    certList = [],
    errorMessage,
    scanDate: scannedAt,
    createTime,
  } = scanTaskSchema(value) ?? {}
  if (!taskId) return undefined
  return {
    taskId,
    productId: productId || taskId,
    status: toScanStatus(status),
    image,
    originName,
    translateName,
    certList,
    errorMessage,
    scannedAt: scannedAt ?? createTime,
  }
}

/** Scans without a date are treated as the newest. */
export const sortNewestFirst = (scans: readonly ScanRecord[]) =>
  scans.toSorted(({ scannedAt: a = Infinity }, { scannedAt: b = Infinity }) => b - a || 0)

const packageTextsSchema = record({}, { productName: text, brandName: text, manufacturer: text, barcode: text })

const ingredientRowSchema = record(
  { halalStatus: verdictSchema },
  {
    /** Either of these identifies the ingredient for `getIngredientDetail`. */
    code: text,
    ingredientCode: text,
    /** The name printed on the package. */
    origin: text,
    translate: text,
    /** What the ingredient is made of, for example "plant" or "additive_unknown". */
    type: text,
    /** An explanation of `type`. */
    source: text,
    /** Background colour of the row, as #RRGGBB. */
    color: text,
  },
)
export type ScannedIngredient = Infer<typeof ingredientRowSchema>

const nutritionFactSchema = record(
  {},
  {
    /** For example "protein" or "sodium". */
    name: text,
    /** The amount: a number, or a text that contains one, such as "12 g". */
    value: text,
    unit: text,
    /** Share of the daily reference value, in percent. */
    nutritionPercent: number,
  },
)
export type NutritionFact = Infer<typeof nutritionFactSchema>

/** Reads the status of a product's analysis. Screens show an unknown status as it is. */
const analysisStatusSchema: Schema<string> = value => SCAN_STATUSES[String(value)] ?? nonBlankText(value) ?? 'PENDING'

const scannedProductSchema = record(
  { status: analysisStatusSchema, ingredientIs: list(ingredientRowSchema) },
  {
    image: text,
    original: packageTextsSchema,
    translated: packageTextsSchema,
    nutrition: record({ nutritionFacts: list(nutritionFactSchema) }),
    /** Whether to show translations: the package is printed in another language than the user's. */
    showTranslated: flag,
    /** The language of the analysis, for `getIngredientDetail`. */
    lang: text,
  },
)
export type ScannedProduct = Infer<typeof scannedProductSchema>

/** Reads whether a person has checked the ingredient. The server sends null for "no". */
const manuallyReviewedSchema: Schema<boolean> = value => (value === null ? false : flag(value))

/** An ingredient with all its details. Fields whose names end in `Level` range from 1 to 5; 0 means not rated. */
const ingredientSchema = record(
  { halalStatus: verdictSchema },
  {
    ingredientName: text,
    translatedName: text,
    manuallyReviewed: manuallyReviewedSchema,
    shortReason: text,
    longReason: text,
    language: text,
    sourceColor: text,
    sourceCategory: text,
    processingMethod: text,
    ingredientFunction: text,
    isGmo: flag,
    isOrganic: flag,
    /** Alcohol in percent. */
    alcoholContent: number,
    healthLevel: number,
    healthLevelDesc: text,
    calorieLevel: number,
    nutrientLevel: number,
    processingLevel: number,
    allergenRiskLevel: number,
    nutritionNote: text,
    productionMethodDesc: text,
  },
)
export type IngredientDetail = Infer<typeof ingredientSchema>

export interface ScanFilter {
  keyword?: string
  status?: ScanStatus | ''
  page?: number
  size?: number
}

/** Returns the user's scans in the server's order. */
export const getScanList = ({ keyword, status, page, size }: ScanFilter = {}, signal?: AbortSignal) =>
  backend.get(
    'v4/product/scan/list',
    { keyword: keyword || '', status: status || '', page: page || 1, size: size || 10 },
    { schema: pageOf(scanRecordSchema), signal },
  )

/** Returns the progress of an analysis, and its result when it has finished. */
export const getTaskStatus = (taskId: string, signal?: AbortSignal) =>
  backend.get(
    'v4/product/scan/task/status',
    { taskId },
    { schema: value => scanTaskSchema(value ?? {}), signal, isBackground: true },
  )

/**
 * Returns the analysed package, or null if the server has no details. Accepts the id of the product or of its analysis.
 */
export const getProductDetail = (productId: string, signal?: AbortSignal) =>
  backend.get('v4/product/detail', { productId }, { schema: withDefault(scannedProductSchema, null), signal })

export const getIngredientDetail = (ingredientCode: string, lang: string, signal?: AbortSignal) =>
  backend.get('v4/product/ingredient/detail', { ingredientCode, lang }, { schema: ingredientSchema, signal })

const getLatestScans = async () => (await getScanList({ size: 50 })).data.list

/** For a lost response: checks whether the scan is no longer in the history. */
const findDeletion = (id: string) => async () => {
  const isListed = async () =>
    (await getLatestScans()).some(({ taskId, productId }) => taskId === id || productId === id)
  const wasListed = await isListed()
  return async () => wasListed && !(await isListed()) && { code: 200, data: true }
}

/**
 * Deletes a scan from the history. Accepts the id of the product or of its analysis. Throws unless the server confirms
 * it.
 */
export async function deleteProduct(productId: string) {
  const { data, msg } = await backend.post(
    'product/scan/delete',
    { productId },
    { onLostResponse: findDeletion(productId) },
  )
  if (data !== true) throw new RefusedError(msg || t('productscan.deleteFailed'))
}

/** Changes the status of a scanned product. Not used by the app. @public */
export const updateProductStatus = (body: object) =>
  backend.put('v4/product/status', body, { onLostResponse: 'repeatable' })

/** Not used by the app, which uploads package photos with `uploadPackage`. @public */
export const scanProduct = ({ image, barcode, language }: { image: File; barcode?: string; language?: string }) =>
  backend.uploadLocalized(
    'v4/product/scan',
    image,
    { barcode, language },
    { fileField: 'image', onLostResponse: 'unknown' },
  )

/**
 * Uploads a photo of a package and returns the id of its analysis. `tempId` identifies the photo on this phone. After a
 * lost response, the history does not tell which analysis belongs to the photo.
 */
export async function uploadPackage(
  photo: File,
  tempId: string,
  options: Pick<UploadOptions, 'onProgress' | 'signal'>,
) {
  const fields = { module: 'HALAL_SCAN', locale: detectAppLanguage(), source: 'mobile_app', tempId }
  const response = await backend.uploadLocalized('v4/product/scan', photo, fields, {
    ...options,
    fileField: 'image',
    onLostResponse: 'unknown',
  })
  const taskId = getTaskId(response)
  if (!taskId) throw new RefusedError(t('productscan.noTaskIdReceived'))
  return taskId
}

const taskIdsSchema = record({}, { taskId: text, id: text, scanId: text, result: record({}, { taskId: text }) })

/** Returns the id of the analysis, which versions of the server send in different fields. */
function getTaskId(reply: { data?: unknown }) {
  const [inData, inResponse] = [taskIdsSchema(reply.data), taskIdsSchema(reply)]
  return (
    inData?.taskId || inData?.id || inResponse?.taskId || inData?.result?.taskId || inData?.scanId || inResponse?.scanId
  )
}
