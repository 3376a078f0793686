import { config as app } from '@/config/app'
import { t } from '@/locale/translator'
import { send } from '@/platform/http'
import { isTestFlight, rating } from '@/platform/rating'
import { getSystemInfo } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import { showModal } from '@/utils/screen/dialogs'
import { buildDebugInfo, simulateEvents, buildStatusReport } from './reviewDebug'
import {
  applePromptLimit,
  countEvent,
  DEFAULT_RULES,
  resetExpiredWindow,
  googlePlayPromptLimit,
  canPrompt,
  readPromptRecord,
  satisfiedActivities,
  type PromptRecord,
  type ReviewEvent,
} from './reviewRules'

/** Texts from the server that replace the app's own. */
export interface PromptTexts {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  googlePlayTitle?: string
  googlePlayContent?: string
  googlePlayConfirmText?: string
  googlePlayCancelText?: string
}

const DEFAULTS = { ...DEFAULT_RULES, iosAppId: app.IOS_APP_ID, androidPkg: app.ANDROID_PACKAGE, reportUrl: '' }
let config = DEFAULTS

const log = (...values: unknown[]) => console.log('[reviewPrompt]', ...values)

const load = () => readPromptRecord(storage.getItem('review_prompt_data'), Date.now())
const save = (record: PromptRecord) => storage.setItem('review_prompt_data', record)

function update(change: (record: PromptRecord) => void) {
  const record = load()
  change(record)
  save(record)
}

const PLAY_LANGUAGES = ['en', 'ar', 'ur', 'fa', 'fr', 'es', 'de', 'pt', 'ru', 'tr', 'id', 'ms', 'hi', 'bn']
const PLAY_REGIONS = 'US GB CA AU DE FR IT ES PT RU TR SA AE QA KW BH OM JO LB EG MA DZ TN LY'.split(' ')

/** Guesses from language and region whether an Android phone uses Google Play. */
function isGooglePlayDevice() {
  const { osName, language, region } = getSystemInfo()
  return osName === 'Android' && PLAY_LANGUAGES.some(code => (language || 'en').startsWith(code)) && PLAY_REGIONS.includes((region || 'US').toUpperCase())
}

function getPromptLimit() {
  if (isGooglePlayDevice()) return googlePlayPromptLimit
  return ['iOS', 'Android'].includes(getSystemInfo().osName) ? applePromptLimit : undefined
}

function isAllowed() {
  const record = load()
  const limit = getPromptLimit()
  const now = Date.now()
  if (limit && resetExpiredWindow(record, limit, now)) save(record)
  const allowed = canPrompt(record, config, limit, now)
  log(allowed ? 'may ask after' : 'does not ask after', satisfiedActivities(record, config))
  return allowed
}

function countPrompt(record: PromptRecord) {
  record.reviewPromptShownCount++
  record.lastPromptTime = Date.now()
  record.firstPromptTime ||= record.lastPromptTime
}

function countAttempt(record: PromptRecord) {
  record.lastReviewAttemptTime = Date.now()
  record.reviewAttemptCount++
}

function getPromptTexts() {
  const own: PromptTexts = storage.getItem('review_prompt_ab_config') || {}
  return isGooglePlayDevice()
    ? {
        title: own.googlePlayTitle || t('reviewPrompt.googlePlayTitle'),
        content: own.googlePlayContent || t('reviewPrompt.googlePlayContent'),
        confirmText: own.googlePlayConfirmText || t('reviewPrompt.googlePlayConfirm'),
        cancelText: own.googlePlayCancelText || t('reviewPrompt.googlePlayCancel'),
      }
    : {
        title: own.title || t('reviewPrompt.title'),
        content: own.content || t('reviewPrompt.content'),
        confirmText: own.confirmText || t('reviewPrompt.confirm'),
        cancelText: own.cancelText || t('reviewPrompt.cancel'),
      }
}

const openStore = () => rating.openAppstore({ androidPkg: config.androidPkg || app.ANDROID_PACKAGE })

async function promptOnAndroid() {
  // counted before the dialog opens, so that another screen cannot open a second one
  update(countPrompt)
  if (!(await showModal(getPromptTexts()))) return
  await openStore().catch(error => console.warn('[reviewPrompt] No store opened:', error))
  update(countAttempt)
}

async function promptOnIos(testBuild: boolean) {
  if (testBuild) return update(countAttempt)
  update(record => {
    countPrompt(record)
    record.guidePromptShownCount++
  })
  try {
    await rating.iosRequestReview()
    update(countAttempt)
  } catch (error) {
    console.warn('[reviewPrompt] The rating request failed:', error)
  }
}

function report(event: string) {
  const body = JSON.stringify({ event, timestamp: Date.now(), userId: storage.getItem('user_id') || '' })
  send({ method: 'POST', url: config.reportUrl, headers: app.HEADER, body, timeout: 30_000 }).catch(() => {})
}

/** Records what the user does, and asks for a store rating when the rules allow it. */
export const reviewPrompt = {
  ...rating,

  record(event: ReviewEvent, reported = false) {
    const record = load()
    const known = countEvent(record, event)
    if (!known) console.warn('[reviewPrompt] Unknown event:', event)
    const { osName, language, region } = getSystemInfo()
    if (event === 'launch' && osName === 'Android') {
      record.deviceInfo = {
        os: osName,
        language: language || 'unknown',
        region: region || 'unknown',
        isGooglePlayDevice: isGooglePlayDevice(),
        lastUpdateTime: Date.now(),
      }
    }
    save(record)
    if (reported && config.reportUrl) report(event)
    if (known && event !== 'launch') setTimeout(isAllowed, 100)
  },

  async promptReview() {
    const { osName } = getSystemInfo()
    const testBuild = await isTestFlight()
    if (!isAllowed()) return
    if (osName === 'iOS') await promptOnIos(testBuild)
    if (osName === 'Android') await promptOnAndroid()
  },

  /** Opens the store rating immediately, regardless of the rules. */
  async directReview() {
    const { osName } = getSystemInfo()
    try {
      if (osName === 'Android') await openStore()
      else if (osName !== 'iOS') return
      else if (!(await isTestFlight())) await rating.iosRequestReview()
    } catch (error) {
      console.error('[reviewPrompt] The store did not open:', error)
      if (osName === 'Android') return
    }
    update(countAttempt)
  },

  /** Loads thresholds and texts from an absolute URL. */
  async loadConfigFromServer(url: string) {
    try {
      const reply = await send({ method: 'GET', url, headers: {}, timeout: 30_000 })
      if (reply.status !== 200 || !reply.body || typeof reply.body !== 'object') {
        return console.warn('[reviewPrompt] No configuration:', reply.status, reply.body)
      }
      const { rules, ab } = reply.body as { rules?: Partial<typeof DEFAULTS>; ab?: PromptTexts }
      config = { ...DEFAULTS, ...rules }
      if (ab) storage.setItem('review_prompt_ab_config', ab)
    } catch (error) {
      console.error('[reviewPrompt] No configuration:', error)
    }
  },

  // for debugging: the results are also logged
  getDebugInfo() {
    const allowed = isAllowed()
    return logAndReturn(buildDebugInfo(load(), config, allowed))
  },
  getStatus: () => logAndReturn(buildStatusReport(load(), config)),
  /** Simulates events without storing them. */
  testScenario: (events: string[] = []) => logAndReturn(simulateEvents(load(), config, events)),
}

function logAndReturn<T>(outcome: T) {
  log(outcome)
  return outcome
}
