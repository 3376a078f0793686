import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { openSocket } from '@/platform/webSocket'
import { storage } from '@/utils/storage/cache'
import { getTokenHeader } from './serverCall'
import { checkLogin } from './session'
import { encryptData, createAppDataHeaders } from './signedHeader'

interface ConnectOptions {
  /** Only suppresses the warning that nobody is signed in. */
  noAuth?: boolean
  /** The URL to use if `HALAL_WS_URL` is not set. */
  url?: string
}

interface SendOptions {
  /** In milliseconds; 30 seconds by default. */
  timeout?: number
  /** See `ConnectOptions`. */
  noAuth?: boolean
}

interface Frame {
  requestId?: string
  error?: string
  data?: unknown
}

type Listener = (frame: Frame & Record<string, unknown>) => void

const CONNECT_TIMEOUT_MS = 60_000

/**
 * Sends requests over one WebSocket and matches responses by their id. Reconnects unless closed by `close`. No screen
 * uses it yet.
 */
export class WsRequest {
  private socketTask?: WebSocket
  private connectionPromise?: Promise<WebSocket>
  private address?: string
  private readonly messageHandlers = new Map<string, { resolve: (data: any) => void; reject: (error: Error) => void }>()
  private readonly globalListeners = new Set<Listener>()
  private reconnectAttempts = 0
  private readonly maxReconnectAttempts = 5
  private readonly reconnectInterval = 3000
  private isIntentionalClose = false
  private heartbeatInterval?: ReturnType<typeof setInterval>

  encryptData = encryptData

  generateAuthHeaders = (): Record<string, string> => ({
    ...createAppDataHeaders(),
    'CH-X-Language': storage.getItem('locale') || 'en',
    ...getTokenHeader(),
  })

  /** Returns a URL that callers can pass to `connect`, which does not use it by itself. */
  getWebSocketUrl = () => `${(config.HALAL_WS_URL || config.HTTP_REQUEST_URL).replace(/^http(s?):\/\//, 'ws$1://')}/ws`

  /** Returns the connection that all callers share. */
  connect({ noAuth, url }: ConnectOptions = {}): Promise<WebSocket> {
    if (this.connectionPromise) return this.connectionPromise
    if (!noAuth && !checkLogin()) console.warn('[WebSocket] Opened without a sign-in')
    this.address = config.HALAL_WS_URL || url || this.address
    const attempt = this.open(this.address ?? '')
    this.connectionPromise = attempt
    // a newer attempt must not be cleared
    attempt.catch(() => this.connectionPromise === attempt && this.cleanup())
    return attempt
  }

  private async open(address: string) {
    try {
      const socket = openSocket(address, this.generateAuthHeaders(), CONNECT_TIMEOUT_MS)
      this.socketTask = socket
      // ignores events of a socket that has been replaced
      const ignoreIfReplaced =
        <E>(handle: (event: E) => void) =>
        (event: E) =>
          void (this.socketTask === socket && handle(event))
      socket.addEventListener('message', ignoreIfReplaced(this.handleMessage))
      socket.addEventListener('close', ignoreIfReplaced(this.handleClose))
      await new Promise((resolve, reject) => {
        socket.addEventListener('open', resolve)
        socket.addEventListener('error', reject)
      })
      this.reconnectAttempts = 0
      return socket
    } catch (error) {
      throw new Error(t('commons.networkException'), { cause: error })
    }
  }

  handleClose = () => {
    this.cleanup()
    if (this.isIntentionalClose || this.reconnectAttempts >= this.maxReconnectAttempts) return
    this.reconnectAttempts++
    console.log('[WebSocket] Reconnecting, attempt', this.reconnectAttempts)
    setTimeout(
      () => this.connect().catch(error => console.error('[WebSocket] Not reconnected:', error)),
      this.reconnectInterval,
    )
  }

  /** Clears the connection, so that the next request opens a new one. */
  cleanup() {
    this.connectionPromise = undefined
  }

  handleMessage = ({ data: text }: { data: string }) => {
    let frame: Frame & Record<string, unknown>
    try {
      frame = JSON.parse(text)
    } catch (error) {
      return console.error('[WebSocket] Not a frame:', error, text)
    }
    const handler = this.messageHandlers.get(frame?.requestId ?? '')
    if (frame?.error) handler?.reject(new Error(frame.error))
    else handler?.resolve(frame?.data)
    for (const listener of [...this.globalListeners]) {
      try {
        listener(frame)
      } catch (error) {
        console.error('[WebSocket] A listener failed:', error)
      }
    }
  }

  async send(type: string, data: object, { timeout, noAuth }: SendOptions = {}): Promise<unknown> {
    if (!this.isConnected()) await this.connect({ noAuth })
    const requestId = this.generateRequestId()
    return new Promise((resolve, reject) => {
      const clearRequest = () => {
        clearTimeout(timer)
        this.messageHandlers.delete(requestId)
      }
      const fail = (error: Error) => {
        clearRequest()
        reject(error)
      }
      const timer = setTimeout(() => fail(new Error(t('request.timeout'))), timeout || 30_000)
      this.messageHandlers.set(requestId, {
        resolve: answer => {
          clearRequest()
          resolve(answer)
        },
        reject: fail,
      })
      // a closing socket drops messages without an error
      if (!this.isConnected()) return fail(new Error(t('request.notSent')))
      this.socketTask?.send(JSON.stringify({ type, data, timestamp: Date.now(), requestId }))
    })
  }

  generateRequestId = () => `req_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`

  isConnected = () => this.socketTask?.readyState === 1

  /** Calls the listener for every incoming frame, including responses. Returns a function that removes it. */
  onMessage(listener: Listener) {
    if (typeof listener === 'function') this.globalListeners.add(listener)
    return () => this.offMessage(listener)
  }

  offMessage(listener: Listener) {
    this.globalListeners.delete(listener)
  }

  /** Closes the connection and disables automatic reconnecting. Pending requests end with their timeout. */
  close() {
    this.isIntentionalClose = true
    this.socketTask?.close()
    this.cleanup()
    this.globalListeners.clear()
    this.messageHandlers.clear()
  }

  imageAnalyze(
    image: string,
    {
      analyzeType = 'halal',
      quality = 'high',
      ...options
    }: SendOptions & { analyzeType?: string; quality?: string } = {},
  ) {
    return this.send('image_analyze', { image, analyze_type: analyzeType, quality }, options)
  }

  sendChat(
    message: string,
    room = 'general',
    { chatType = 'text', ...options }: SendOptions & { chatType?: string } = {},
  ) {
    return this.send('chat', { message, room_id: room, type: chatType }, options)
  }

  sendNotification(
    title: string,
    content: string,
    { priority = 'normal', ...options }: SendOptions & { priority?: string } = {},
  ) {
    return this.send('notification', { title, content, priority }, options)
  }

  /** Must be started by the caller. Sends nothing while the socket is closed. */
  startHeartbeat(interval = 30_000) {
    this.stopHeartbeat()
    this.heartbeatInterval = setInterval(() => {
      if (!this.isConnected()) return
      this.send('heartbeat', { ping: Date.now() }, { timeout: 5000 }).catch(error =>
        console.warn('[WebSocket] No heartbeat:', error),
      )
    }, interval)
  }

  stopHeartbeat() {
    clearInterval(this.heartbeatInterval)
    this.heartbeatInterval = undefined
  }
}

/** The shared WebSocket client. Not used by the app. @public */
export const wsRequest = new WsRequest()
/** @public */
export default wsRequest
