import { detectAppLanguage } from '@/locale/language'
import { t } from '@/locale/translator'
import { filled, flag, list, milliseconds, number, or, page as pageOf, record, text, type Read, type Reader } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { verdict } from './verdict'
import { RefusedError } from '@/utils/server/errors'

/** Codes of the marks on a package; one alone may come without its list. */
const certificates = (value: unknown) => list(text)(Array.isArray(value) || !value ? value : [value])

/** A scan as the server reports it, running or ended. */
const scanTask = record(
  { certList: certificates },
  {
    taskId: text,
    /** "COMPLETED" and "FAILED" end a scan; it runs on with any other word. */
    status: text,
    /** Of the analysis, in percent. */
    progress: number,
    productId: text,
    image: text,
    /** As printed on the package. */
    originName: text,
    /** In the user's language. */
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

/** Those of an unknown day were scanned just now. */
export const sortNewestFirst = (scans: readonly ScanRecord[]) => scans.toSorted(({ scannedAt: a = Infinity }, { scannedAt: b = Infinity }) => b - a || 0)

const packageTexts = record({}, { productName: text, brandName: text, manufacturer: text, barcode: text })

const ingredientRow = record(
  { halalStatus: verdict },
  {
    code: text,
    ingredientCode: text,
    /** As printed on the package. */
    origin: text,
    translate: text,
    /** Where it comes from: "plant", "additive_unknown" … */
    type: text,
    /** Explains the source. */
    source: text,
    /** The row's ground, as #RRGGBB. */
    color: text,
  },
)
export type IngredientRow = Read<typeof ingredientRow>

const nutritionFact = record(
  {},
  {
    /** "protein", "sodium" … */
    name: text,
    /** A number, or a text with one in it. */
    value: text,
    unit: text,
    /** Of the daily reference value. */
    nutritionPercent: number,
  },
)
export type NutritionFact = Read<typeof nutritionFact>

/** Shown as it is where nobody has words for it. */
const analysisStatus: Reader<string> = value => STATUSES[String(value)] ?? filled(value) ?? 'PENDING'

const scannedProduct = record(
  { status: analysisStatus, ingredientIs: list(ingredientRow) },
  {
    image: text,
    original: packageTexts,
    translated: packageTexts,
    nutrition: record({ nutritionFacts: list(nutritionFact) }),
    /** The printed names are in another language than the user's. */
    showTranslated: flag,
    /** Of the analysis; the question for an ingredient names it again. */
    lang: text,
  },
)
export type ScannedProduct = Read<typeof scannedProduct>

/** The server says null as long as nobody has looked. */
const reviewed: Reader<boolean> = value => (value === null ? false : flag(value))

/** Levels run from 1 to 5; 0 stands for not rated. */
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
    /** Percent. */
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

/** The user's scans, in the server's order. */
export const getScanList = ({ keyword, status, page, size }: ScanFilter = {}, signal?: AbortSignal) =>
  backend.get('v4/product/scan/list', { keyword: keyword || '', status: status || '', page: page || 1, size: size || 10 }, { read: pageOf(scanRecord), signal })

export const getTaskStatus = (taskId: string, signal?: AbortSignal) =>
  backend.get('v4/product/scan/task/status', { taskId }, { read: value => scanTask(value ?? {}), signal, isBackground: true })

/** By the id of the product or of its scan; null when the server has nothing to say of it. */
export const getProductDetail = (productId: string, signal?: AbortSignal) => backend.get('v4/product/detail', { productId }, { read: or(scannedProduct, null), signal })

export const getIngredientDetail = (ingredientCode: string, lang: string, signal?: AbortSignal) =>
  backend.get('v4/product/ingredient/detail', { ingredientCode, lang }, { read: ingredient, signal })

const getLatestScans = async () => (await getScanList({ size: 50 })).data.list

/** A scan that has left the history since the request is deleted. */
const findDeleted = (id: string) => async () => {
  const isListed = async () => (await getLatestScans()).some(({ taskId, productId }) => taskId === id || productId === id)
  const wasListed = await isListed()
  return async () => wasListed && !(await isListed()) && { code: 200, data: true }
}

/** Takes the id of the product or of its scan. It fails unless the server says that the record is gone. */
export async function deleteProduct(productId: string) {
  const { data, msg } = await backend.post('product/scan/delete', { productId }, { onLostResponse: findDeleted(productId) })
  if (data !== true) throw new RefusedError(msg || t('productscan.deleteFailed'))
}

/** @public */
export const updateProductStatus = (body: object) => backend.put('v4/product/status', body, { onLostResponse: 'repeatable' })

/** A package with its barcode, without an analysis to follow. @public */
export const scanProduct = ({ image, barcode, language }: { image: File; barcode?: string; language?: string }) =>
  backend.uploadLocalized('v4/product/scan', image, { barcode, language }, { fileField: 'image', onLostResponse: 'unknown' })

/** Analyses that an upload was answered with. */
const answeredTasks = new Set<string>()

/** The photo became the only scan in the history that was not there before, and that no other upload was answered with. */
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
 * Sends a package's photo and answers with the id of its analysis. `tempId` is the phone's own name for the scan.
 * One after the other: of two lost responses, nobody could tell which scan in the history belongs to which photo.
 */
export function uploadPackage(photo: File, tempId: string, options: PackageOptions) {
  const upload = lastUpload.then(() => sendPackage(photo, tempId, options))
  lastUpload = upload.catch(() => {})
  return upload
}

const ids = record({}, { taskId: text, id: text, scanId: text, result: record({}, { taskId: text }) })

/** Servers of different age put it in different places. */
function taskIdOf(reply: { data?: unknown }) {
  const [inside, outside] = [ids(reply.data), ids(reply)]
  return inside?.taskId || inside?.id || outside?.taskId || inside?.result?.taskId || inside?.scanId || outside?.scanId
}
