import { config } from '@/config/app'
import type { HealthCheckError } from '@/config/events'
import { HOME } from '@/config/pages'
import { t } from '@/locale/translator'
import { send } from '@/platform/http'
import { hasNetworkPermission } from '@/platform/network'
import { openAppSettings } from '@/platform/opener'
import { showModal } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { getErrorMessage, isAborted } from '@/utils/server/errors'
import { reloadTab } from '@/utils/screen/pageStack'
import { wait } from '@/utils/screen/wait'

const DEFAULTS = {
  url: `${config.HTTP_REQUEST_URL}/api/front/health-check/`,
  method: 'GET',
  /** In milliseconds. Calls within this time after a check return its result. */
  checkInterval: 60_000,
  /** Total number of automatic retries per checker. */
  retryCount: 3,
  /** Total number of repeated permission checks per checker. */
  maxPermissionRetry: 1,
  timeout: 10_000,
  checkNetworkPermission: true,
  permissionRequestTimeout: 5000,
  emitNetworkEvents: true,
  autoRetry: true,
  autoReloadOnFirstReady: true,
}

/** Adds "https://" to a URL without a scheme. Paths stay as they are. */
const addHttps = (address: string) => (/^(https?:\/)?\//i.test(address) ? address : `https://${address}`)

const createHealthError = (
  type: HealthCheckError['type'],
  message: string,
  status?: number,
): Error & HealthCheckError => Object.assign(new Error(message), { type, status })

/** Checks whether the main backend can be reached, and emits `network-ready` and `network-lost`. */
export class HealthChecker {
  readonly state = {
    networkReady: false,
    permissionGranted: false,
    lastError: null as HealthCheckError | null,
    isFirstCheck: true,
    /**
     * Whether Home must be reloaded after the next successful check, because it was opened without network permission.
     */
    needReload: false,
  }
  private readonly config: typeof DEFAULTS
  private lastCheckTime = 0
  private retryCounter = 0
  private permissionRetryCount = 0
  private requestTask?: AbortController

  constructor(options: Partial<typeof DEFAULTS> = {}) {
    this.config = { ...DEFAULTS, ...options }
  }

  /** Returns whether the backend can be reached. Never throws. */
  async check(isRetry = false): Promise<boolean> {
    const { state } = this
    const age = Date.now() - this.lastCheckTime
    if (!isRetry && age >= 0 && age < this.config.checkInterval) return state.networkReady
    try {
      if (this.config.checkNetworkPermission && !state.permissionGranted) {
        state.permissionGranted = await this.checkNetworkPermissionWithRetry()
        if (!state.permissionGranted) {
          void this.handleError({ type: 'PERMISSION_DENIED', message: 'The network permission is refused' })
          return false
        }
      }
      await this.executeHealthCheck()
      this.updateNetworkState(true, null)
      if (state.needReload && this.config.autoReloadOnFirstReady) void this.triggerSilentReload()
      return true
    } catch (error) {
      // a newer check has aborted this one
      if (isAborted(error)) return state.networkReady
      const healthError = error as HealthCheckError
      this.updateNetworkState(false, healthError)
      return this.handleError(healthError)
    } finally {
      this.lastCheckTime = Date.now()
      state.isFirstCheck = false
    }
  }

  private async executeHealthCheck() {
    this.requestTask?.abort()
    this.requestTask = new AbortController()
    const url = addHttps(this.config.url)
    if (!isValidUrl(url)) throw createHealthError('INVALID_URL', url)
    const { method, timeout } = this.config
    const { status } = await send({ method, url, headers: {}, timeout, signals: [this.requestTask.signal] }).catch(
      error => {
        throw isAborted(error) ? error : createHealthError('NETWORK_ERROR', getErrorMessage(error))
      },
    )
    if (status === 200) return
    throw createHealthError(status === 404 ? 'ENDPOINT_NOT_FOUND' : 'SERVER_ERROR', `HTTP ${status}`, status)
  }

  private async checkNetworkPermissionWithRetry(): Promise<boolean> {
    const granted = await Promise.race([hasNetworkPermission(), wait(this.config.permissionRequestTimeout)])
    if (granted) return true
    this.state.needReload = true
    if (this.permissionRetryCount >= this.config.maxPermissionRetry) return false
    this.permissionRetryCount++
    await wait(2000)
    return this.checkNetworkPermissionWithRetry()
  }

  private updateNetworkState(ready: boolean, error: HealthCheckError | null) {
    const { state } = this
    const hasChanged = state.networkReady !== ready
    // no event if the very first check succeeds: the screens have no failed requests to repeat
    const shouldNotify = !ready || state.lastError !== null || state.needReload
    state.networkReady = ready
    state.lastError = error
    if (!this.config.emitNetworkEvents || !hasChanged || !shouldNotify) return
    if (error) emitEvent('network-lost', error)
    else emitEvent('network-ready')
  }

  private async handleError(error: HealthCheckError): Promise<boolean> {
    if (['ENDPOINT_NOT_FOUND', 'INVALID_URL'].includes(error.type) || this.retryCounter >= this.config.retryCount) {
      if (error.type === 'PERMISSION_DENIED') void showPermissionGuide()
      return false
    }
    if (!this.config.autoRetry) return false
    this.retryCounter++
    await wait(Math.min(1000 * 2 ** this.retryCounter, 30_000))
    return this.check(true)
  }

  /** Reloads the Home tab without closing other pages. */
  private async triggerSilentReload() {
    this.state.needReload = false
    await wait(1000)
    console.info('[HealthCheck] 静默重启应用')
    reloadTab(HOME)
  }
}

function isValidUrl(url: string) {
  try {
    return Boolean(new URL(url, 'https://localhost'))
  } catch {
    return false
  }
}

async function showPermissionGuide() {
  const isConfirmed = await showModal({
    title: t('network.permissionEssentialTitle'),
    content: t('network.permissionEssentialContent'),
    confirmText: t('common.goToSettings'),
    showCancel: false,
  })
  if (isConfirmed) await openAppSettings()
}
