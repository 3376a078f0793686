import { config as app } from '@/config/app'
import { t } from '@/locale/translator'
import { send } from '@/platform/http'
import { isTestFlight, appRating } from '@/platform/rating'
import { getSystemInfo } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import { showModal } from '@/utils/screen/dialogs'
import { buildDebugInfo, simulateEvents, buildStatusReport } from './reviewDebug'
import {
  applePromptLimit,
  countReviewEvent,
  DEFAULT_REVIEW_RULES,
  resetExpiredPeriod,
  googlePlayPromptLimit,
  canPromptForReview,
  readReviewPromptRecord,
  satisfiedActivities,
  type ReviewPromptRecord,
  type ReviewEvent,
} from './reviewRules'

/** Texts of the dialog that asks for a rating. Those from `loadConfigFromServer` replace the app's own. */
export interface ReviewPromptTexts {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  googlePlayTitle?: string
  googlePlayContent?: string
  googlePlayConfirmText?: string
  googlePlayCancelText?: string
}

const DEFAULT_CONFIG = {
  ...DEFAULT_REVIEW_RULES,
  iosAppId: app.IOS_APP_ID,
  androidPkg: app.ANDROID_PACKAGE,
  reportUrl: '',
}
let config = DEFAULT_CONFIG

const log = (...values: unknown[]) => console.log('[reviewPrompt]', ...values)

const loadRecord = () => readReviewPromptRecord(storage.getItem('review_prompt_data'), Date.now())
const saveRecord = (record: ReviewPromptRecord) => storage.setItem('review_prompt_data', record)

function updateRecord(change: (record: ReviewPromptRecord) => void) {
  const record = loadRecord()
  change(record)
  saveRecord(record)
}

const PLAY_LANGUAGES = ['en', 'ar', 'ur', 'fa', 'fr', 'es', 'de', 'pt', 'ru', 'tr', 'id', 'ms', 'hi', 'bn']
const PLAY_REGIONS = 'US GB CA AU DE FR IT ES PT RU TR SA AE QA KW BH OM JO LB EG MA DZ TN LY'.split(' ')

/** Whether an Android phone probably has Google Play, judging by its language and region. */
function isGooglePlayDevice() {
  const { osName, language, region } = getSystemInfo()
  return (
    osName === 'Android' &&
    PLAY_LANGUAGES.some(code => (language || 'en').startsWith(code)) &&
    PLAY_REGIONS.includes((region || 'US').toUpperCase())
  )
}

function getPromptLimit() {
  if (isGooglePlayDevice()) return googlePlayPromptLimit
  return ['iOS', 'Android'].includes(getSystemInfo().osName) ? applePromptLimit : undefined
}

/** Returns whether the app may ask for a rating now. */
function checkRules() {
  const record = loadRecord()
  const limit = getPromptLimit()
  const now = Date.now()
  if (limit && resetExpiredPeriod(record, limit, now)) saveRecord(record)
  const isAllowed = canPromptForReview(record, config, limit, now)
  log(isAllowed ? 'may ask after' : 'does not ask after', satisfiedActivities(record, config))
  return isAllowed
}

function countPrompt(record: ReviewPromptRecord) {
  record.reviewPromptShownCount++
  record.lastPromptTime = Date.now()
  record.firstPromptTime ||= record.lastPromptTime
}

function countAttempt(record: ReviewPromptRecord) {
  record.lastReviewAttemptTime = Date.now()
  record.reviewAttemptCount++
}

function getPromptTexts() {
  const customTexts: ReviewPromptTexts = storage.getItem('review_prompt_ab_config') || {}
  return isGooglePlayDevice()
    ? {
        title: customTexts.googlePlayTitle || t('reviewPrompt.googlePlayTitle'),
        content: customTexts.googlePlayContent || t('reviewPrompt.googlePlayContent'),
        confirmText: customTexts.googlePlayConfirmText || t('reviewPrompt.googlePlayConfirm'),
        cancelText: customTexts.googlePlayCancelText || t('reviewPrompt.googlePlayCancel'),
      }
    : {
        title: customTexts.title || t('reviewPrompt.title'),
        content: customTexts.content || t('reviewPrompt.content'),
        confirmText: customTexts.confirmText || t('reviewPrompt.confirm'),
        cancelText: customTexts.cancelText || t('reviewPrompt.cancel'),
      }
}

const openStore = () => appRating.openAppstore({ androidPkg: config.androidPkg || app.ANDROID_PACKAGE })

async function promptOnAndroid() {
  // counted before the dialog opens, so that another screen cannot open a second one
  updateRecord(countPrompt)
  if (!(await showModal(getPromptTexts()))) return
  await openStore().catch(error => console.warn('[reviewPrompt] No store opened:', error))
  updateRecord(countAttempt)
}

async function promptOnIos(isTestBuild: boolean) {
  if (isTestBuild) return updateRecord(countAttempt)
  updateRecord(record => {
    countPrompt(record)
    record.guidePromptShownCount++
  })
  try {
    await appRating.iosRequestReview()
    updateRecord(countAttempt)
  } catch (error) {
    console.warn('[reviewPrompt] The rating request failed:', error)
  }
}

function reportEvent(event: string) {
  const body = JSON.stringify({ event, timestamp: Date.now(), userId: storage.getItem('user_id') || '' })
  send({ method: 'POST', url: config.reportUrl, headers: app.HEADER, body, timeout: 30_000 }).catch(() => {})
}

/** Records what users do, and asks them to rate the app in the app store when the rules allow it. */
export const reviewPrompt = {
  ...appRating,

  /** Counts an event. With `isReported`, also sends it to `config.reportUrl`, if that is set. */
  record(event: ReviewEvent, isReported = false) {
    const record = loadRecord()
    const isKnownEvent = countReviewEvent(record, event)
    if (!isKnownEvent) console.warn('[reviewPrompt] Unknown event:', event)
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
    saveRecord(record)
    if (isReported && config.reportUrl) reportEvent(event)
    if (isKnownEvent && event !== 'launch') setTimeout(checkRules, 100)
  },

  async promptReview() {
    const { osName } = getSystemInfo()
    const isTestBuild = await isTestFlight()
    if (!checkRules()) return
    if (osName === 'iOS') await promptOnIos(isTestBuild)
    if (osName === 'Android') await promptOnAndroid()
  },

  /** Lets the user rate the app at once, whatever the rules say. Not used by the app. */
  async directReview() {
    const { osName } = getSystemInfo()
    try {
      if (osName === 'Android') await openStore()
      else if (osName !== 'iOS') return
      else if (!(await isTestFlight())) await appRating.iosRequestReview()
    } catch (error) {
      console.error('[reviewPrompt] The store did not open:', error)
      if (osName === 'Android') return
    }
    updateRecord(countAttempt)
  },

  /** Loads rules and texts that replace the app's own. `url` must be absolute. Not used by the app. */
  async loadConfigFromServer(url: string) {
    try {
      const response = await send({ method: 'GET', url, headers: {}, timeout: 30_000 })
      if (response.status !== 200 || !response.body || typeof response.body !== 'object') {
        return console.warn('[reviewPrompt] No configuration:', response.status, response.body)
      }
      const { rules, ab } = response.body as { rules?: Partial<typeof DEFAULT_CONFIG>; ab?: ReviewPromptTexts }
      config = { ...DEFAULT_CONFIG, ...rules }
      if (ab) storage.setItem('review_prompt_ab_config', ab)
    } catch (error) {
      console.error('[reviewPrompt] No configuration:', error)
    }
  },

  // the remaining functions are for debugging: they log what they return
  getDebugInfo() {
    const isAllowed = checkRules()
    return logAndReturn(buildDebugInfo(loadRecord(), config, isAllowed))
  },
  getStatus: () => logAndReturn(buildStatusReport(loadRecord(), config)),
  /** Simulates events without storing them. */
  testScenario: (events: string[] = []) => logAndReturn(simulateEvents(loadRecord(), config, events)),
}

function logAndReturn<T>(outcome: T) {
  log(outcome)
  return outcome
}
