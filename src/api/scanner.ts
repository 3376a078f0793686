import { detectAppLanguage } from '@/locale/language'
import { t } from '@/locale/translator'
import { filled, flag, list, milliseconds, number, or, page as pageOf, record, text, type Read, type Reader } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { verdict } from './verdict'
import { RefusedError } from '@/utils/server/errors'

/** Codes of the certification marks on a package. The server sends a single code without a list. */
const certificates = (value: unknown) => list(text)(Array.isArray(value) || !value ? value : [value])

/** A running or finished scan. */
const scanTask = record(
  { certList: certificates },
  {
    taskId: text,
    /** "COMPLETED" or "FAILED" if finished; any other value means running. */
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
export type ScanTask = Read<typeof scanTask>

export type ScanStatus = 'COMPLETED' | 'PROCESSING' | 'PENDING' | 'FAILED'

const STATUSES: Record<string, ScanStatus> = {
  PENDING: 'PENDING',
  COMPLETED: 'COMPLETED',
  SUCCEED: 'COMPLETED',
  PROCESSING: 'PROCESSING',
  IN_PROGRESS: 'PROCESSING',
  ANALYZING: 'PROCESSING',
  FAILED: 'FAILED',
}

const scanStatus = (value: unknown): ScanStatus => STATUSES[String(value)] ?? 'PENDING'

/** One entry of the user's history. */
export interface ScanRecord {
  taskId: string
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

const scanRecord: Reader<ScanRecord> = value => {
  const { taskId, productId, status, image = '', originName = '', translateName = '', certList = [], errorMessage, scanDate: scannedAt, createTime } = scanTask(value) ?? {}
  if (!taskId) return undefined
  return { taskId, productId: productId || taskId, status: scanStatus(status), image, originName, translateName, certList, errorMessage, scannedAt: scannedAt ?? createTime }
}

/** Scans without a date are treated as the newest. */
export const sortNewestFirst = (scans: readonly ScanRecord[]) => scans.toSorted(({ scannedAt: a = Infinity }, { scannedAt: b = Infinity }) => b - a || 0)

const packageTexts = record({}, { productName: text, brandName: text, manufacturer: text, barcode: text })

const ingredientRow = record(
  { halalStatus: verdict },
  {
    code: text,
    ingredientCode: text,
    /** The name printed on the package. */
    origin: text,
    translate: text,
    /** The origin, for example "plant" or "additive_unknown". */
    type: text,
    /** An explanation of the origin. */
    source: text,
    /** Background colour of the row, as #RRGGBB. */
    color: text,
  },
)
export type IngredientRow = Read<typeof ingredientRow>

const nutritionFact = record(
  {},
  {
    /** For example "protein" or "sodium". */
    name: text,
    /** A number, or a text that contains one. */
    value: text,
    unit: text,
    /** Percentage of the daily reference value. */
    nutritionPercent: number,
  },
)
export type NutritionFact = Read<typeof nutritionFact>

/** An unknown status is displayed unchanged. */
const analysisStatus: Reader<string> = value => STATUSES[String(value)] ?? filled(value) ?? 'PENDING'

const scannedProduct = record(
  { status: analysisStatus, ingredientIs: list(ingredientRow) },
  {
    image: text,
    original: packageTexts,
    translated: packageTexts,
    nutrition: record({ nutritionFacts: list(nutritionFact) }),
    /** Whether the printed names are in another language than the user's. */
    showTranslated: flag,
    /** Language of the analysis; required for loading an ingredient. */
    lang: text,
  },
)
export type ScannedProduct = Read<typeof scannedProduct>

/** The server sends null until a person has reviewed the ingredient. */
const reviewed: Reader<boolean> = value => (value === null ? false : flag(value))

/** Levels range from 1 to 5; 0 means not rated. */
const ingredient = record(
  { halalStatus: verdict },
  {
    ingredientName: text,
    translatedName: text,
    manuallyReviewed: reviewed,
    shortReason: text,
    longReason: text,
    language: text,
    sourceColor: text,
    sourceCategory: text,
    processingMethod: text,
    ingredientFunction: text,
    isGmo: flag,
    isOrganic: flag,
    /** In percent. */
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
export type Ingredient = Read<typeof ingredient>

export interface ScanFilter {
  keyword?: string
  status?: ScanStatus | ''
  page?: number
  size?: number
}

/** Returns the user's scans in the server's order. */
export const getScanList = ({ keyword, status, page, size }: ScanFilter = {}, signal?: AbortSignal) =>
  backend.get('v4/product/scan/list', { keyword: keyword || '', status: status || '', page: page || 1, size: size || 10 }, { read: pageOf(scanRecord), signal })

export const getTaskStatus = (taskId: string, signal?: AbortSignal) =>
  backend.get('v4/product/scan/task/status', { taskId }, { read: value => scanTask(value ?? {}), signal, isBackground: true })

/** Accepts the id of the product or its scan. Returns null if the server has no details. */
export const getProductDetail = (productId: string, signal?: AbortSignal) => backend.get('v4/product/detail', { productId }, { read: or(scannedProduct, null), signal })

export const getIngredientDetail = (ingredientCode: string, lang: string, signal?: AbortSignal) =>
  backend.get('v4/product/ingredient/detail', { ingredientCode, lang }, { read: ingredient, signal })

const getLatestScans = async () => (await getScanList({ size: 50 })).data.list

/** Checks whether the scan was removed from the history. */
const findDeleted = (id: string) => async () => {
  const isListed = async () => (await getLatestScans()).some(({ taskId, productId }) => taskId === id || productId === id)
  const wasListed = await isListed()
  return async () => wasListed && !(await isListed()) && { code: 200, data: true }
}

/** Accepts the id of the product or its scan. Throws unless the server confirms the deletion. */
export async function deleteProduct(productId: string) {
  const { data, msg } = await backend.post('product/scan/delete', { productId }, { onLostResponse: findDeleted(productId) })
  if (data !== true) throw new RefusedError(msg || t('productscan.deleteFailed'))
}

/** @public */
export const updateProductStatus = (body: object) => backend.put('v4/product/status', body, { onLostResponse: 'repeatable' })

/** Uploads a package photo with its barcode, without starting an analysis. @public */
export const scanProduct = ({ image, barcode, language }: { image: File; barcode?: string; language?: string }) =>
  backend.uploadLocalized('v4/product/scan', image, { barcode, language }, { fileField: 'image', onLostResponse: 'unknown' })

/** Ids of analyses returned by uploads. */
const answeredTasks = new Set<string>()

/** Finds the analysis of an upload after a lost response: the only new scan that does not belong to another upload. */
async function findTask() {
  const before = new Set((await getLatestScans()).map(({ taskId }) => taskId))
  return async () => {
    const added = (await getLatestScans()).filter(({ taskId }) => !before.has(taskId) && !answeredTasks.has(taskId))
    return added.length === 1 && { code: 200, data: { taskId: added[0]!.taskId } }
  }
}

async function sendPackage(photo: File, tempId: string, options: PackageOptions) {
  const fields = { module: 'HALAL_SCAN', locale: detectAppLanguage(), source: 'mobile_app', tempId }
  const reply = await backend.uploadLocalized('v4/product/scan', photo, fields, { ...options, fileField: 'image', retryKey: tempId, onLostResponse: findTask })
  const taskId = taskIdOf(reply)
  if (!taskId) throw new RefusedError(t('productscan.noTaskIdReceived'))
  answeredTasks.add(taskId)
  return taskId
}

type PackageOptions = Pick<UploadOptions, 'onProgress' | 'signal'>
let lastUpload: Promise<unknown> = Promise.resolve()

/**
 * Uploads a photo of a package and returns the id of its analysis. `tempId` is the app's own id of the scan. Photos are uploaded one after the other,
 * because after two lost responses the new scans could not be matched to their photos.
 */
export function uploadPackage(photo: File, tempId: string, options: PackageOptions) {
  const upload = lastUpload.then(() => sendPackage(photo, tempId, options))
  lastUpload = upload.catch(() => {})
  return upload
}

const ids = record({}, { taskId: text, id: text, scanId: text, result: record({}, { taskId: text }) })

/** The position of the id depends on the server's version. */
function taskIdOf(reply: { data?: unknown }) {
  const [inside, outside] = [ids(reply.data), ids(reply)]
  return inside?.taskId || inside?.id || outside?.taskId || inside?.result?.taskId || inside?.scanId || outside?.scanId
}
