import { readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { fileURLToPath } from 'node:url'
import { serve, type HttpBindings, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono, type Context } from 'hono'
import { compress } from 'hono/compress'
import { aiTravel } from './aiTravel/service'
import { features } from './responses'
import { drawTile } from './mapTiles'
import { getPicture } from './pictures'
import { removeUndocumentedFields, findRoute } from './documented'
import {
  createEnvelope,
  findHeaderError,
  SIGN_IN_REQUIRED_CODE,
  getPlatform,
  RawResponse,
  readBody,
  refuse,
  RefusedResponse,
  type Call,
  type Service,
} from './protocol'
import { webSite } from './webSite'
import { World } from './world'

/** What happens to a request instead of the normal response: another response, a delay or a connection error. */
export interface SimulatedEvent {
  /** Delay before the response, in milliseconds. */
  delay?: number
  /** Closes the connection without processing the request. */
  drop?: true
  /** Closes the connection in the middle of the response body. */
  truncateResponse?: true
  /** Processes the request but drops the response. */
  lose?: true
  /** Processes the request but returns a gateway timeout. */
  gateway?: true
  /** Milliseconds until the request is processed, if its response is lost or replaced by a gateway timeout. */
  late?: number
  refuse?: string
  code?: number
  /** Replaces the response data. */
  data?: unknown
  /** Modifies the response data. */
  change?: (data: unknown, call: Call) => unknown
  /** A response body that is sent unchanged. */
  body?: string
  status?: number
  /** Number of affected requests; unlimited by default. */
  times?: number
}

/** Errors that can be simulated from the console: the name of an error and a path apply it to the next request. */
const SIMULATED_ERRORS: Record<string, [description: string, event: SimulatedEvent]> = {
  lose: ['the next call is done, and not answered', { lose: true }],
  gateway: ['the next call is done, and a gateway answers 504', { gateway: true }],
  slow: ['the next call is answered after 5 seconds', { delay: 5000 }],
}

const dist = fileURLToPath(new URL('../dist', import.meta.url))
const settings = readFileSync(new URL('../.env', import.meta.url), 'utf8')
const KEY = process.env.VITE_SECRET_KEY ?? /^VITE_SECRET_KEY=(.*)$/m.exec(settings)?.[1] ?? ''

const backend: Service = {
  root: '/api/front/',
  features,
  findRequestError: ({ headers }, now) => findHeaderError(headers, KEY, now),
  getUserId: ({ headers }, { tokens }) => tokens.get(headers.get('Authori-zation') ?? ''),
  getLanguage: ({ headers }) => headers.get('CH-X-Language'),
  createResponseBody: createEnvelope,
  signInRequired: new RefusedResponse('Your sign-in has ended, please sign in again', SIGN_IN_REQUIRED_CODE),
}

type Env = { Bindings: HttpBindings }

/** The local backend: it serves the built app and simulates the real server. */
export class Sandbox {
  readonly world: World
  readonly calls: Call[] = []
  private readonly events = new Map<string, SimulatedEvent[]>()
  private readonly app: Hono<Env>
  private server?: ServerType
  url = ''
  /**
   * Milliseconds by which the server's clock is ahead of this machine's. Journeys that change the browser's clock set
   * it to the same time.
   */
  clockAhead = 0

  constructor(log?: (line: string) => void) {
    this.world = new World(log)
    for (const [command, [description, event]] of Object.entries(SIMULATED_ERRORS)) {
      this.world.addCommand(command, `PATH: ${description}`, (address = '') => {
        const path =
          address.replace(/^\S*(\/front\/|\/v1\/)|^\/|\?.*/g, '') || refuse('Which path? "order/create", say')
        this.when(path, { ...event, times: 1 })
        return `${path}: ${description}`
      })
    }
    this.app = this.createApp()
  }

  /** Returns all requests to a path, oldest first. */
  asked(path: string) {
    return this.calls.filter(call => call.path === path)
  }

  /** Applies an event to future requests to a path ("*" for all paths) and replaces any earlier event. */
  when(path: string, event: SimulatedEvent) {
    this.events.set(path, event.times ? [...(this.events.get(path) ?? []), event] : [event])
  }

  /** Restores the normal responses of a path. */
  calm(path: string) {
    this.events.delete(path)
  }

  /** Answers a request without a network in between. For tests that simulate the network themselves. */
  readonly fetch = async (url: string, options?: RequestInit) =>
    this.app.fetch(new Request(new URL(url, 'http://sandbox'), options))

  async start(port = 0) {
    await new Promise<void>((resolve, reject) => {
      this.server = serve({ fetch: this.app.fetch, port, hostname: process.env.HOST ?? '127.0.0.1' }, () => resolve())
      this.server.on('error', reject)
    })
    this.url = `http://127.0.0.1:${(this.server!.address() as AddressInfo).port}`
    return this
  }

  private createApp() {
    const app = new Hono<Env>()
    app.use(async (context, next) => {
      await next()
      context.header('date', new Date(Date.now() + this.clockAhead).toUTCString())
    })
    app.get('/pictures/sent/:index', async context => {
      const file = this.world.files[Number(context.req.param('index'))]
      return file ? context.body(await file.arrayBuffer(), 200, { 'content-type': file.type }) : context.notFound()
    })
    app.get('/pictures/:kind/:seed', async context => {
      const photo = await getPicture(context.req.param('kind'), context.req.param('seed').replace(/\.jpg$/, ''))
      return context.body(photo, 200, { 'content-type': 'image/jpeg', 'cache-control': 'max-age=86400' })
    })
    app.get('/map/:z/:x/:y', ({ req, body }) =>
      body(drawTile(Number(req.param('z')), Number(req.param('x')), Number.parseInt(req.param('y'))), 200, {
        'content-type': 'image/svg+xml',
        'cache-control': 'max-age=86400',
      }),
    )
    app.route('/', webSite)
    app.all(
      '/api/front/health-check/',
      async context => (await this.applyEvent('health-check/', context, backend)) ?? context.json({ status: 'ok' }),
    )
    for (const service of [backend, aiTravel]) {
      for (const feature of service.features) {
        for (const [route, answer] of Object.entries(feature(this.world))) {
          const [method = '', path = ''] = route.split(' ')
          const [respond, isPublic] = typeof answer === 'function' ? [answer, false] : [answer.open, true]
          app.on(method, `${service.root}${path}`, context => this.handle(context, service, respond, isPublic))
        }
      }
      app.all(`${service.root}*`, context =>
        this.handle(
          context,
          service,
          () => {
            throw new RefusedResponse(`The sandbox does not know ${context.req.method} ${context.req.path}`, 404)
          },
          true,
        ),
      )
    }
    app.route('/api/paypal', this.world.paypal.createRoutes())
    app.use(compress())
    app.use('/assets/*', async (context, next) => {
      await next()
      context.header('cache-control', 'max-age=31536000, immutable')
    })
    app.use(serveStatic({ root: dist }))
    return app
  }

  async stop() {
    const server = this.server
    if (!server) return
    if ('closeAllConnections' in server) server.closeAllConnections()
    await new Promise(resolve => server.close(resolve))
  }

  private async handle(context: Context<Env>, service: Service, respond: (call: Call) => unknown, isPublic: boolean) {
    const { req } = context
    const path = req.path.replace(service.root, '')
    if (this.getEvents(path)[0]?.truncateResponse) return (await this.applyEvent(path, context, service))!
    const sendJson = (code: number, message: string, data: unknown = null, status = 200) =>
      context.json(service.createResponseBody(code, message, data), status as 200)

    const requestError = service.findRequestError(req.raw, Date.now() + this.clockAhead)
    if (requestError) return sendJson(400, requestError, null, 400)
    let content: Pick<Call, 'body' | 'files'>
    try {
      content = await readBody(req.raw)
    } catch {
      return sendJson(400, 'The body cannot be read', null, 400)
    }
    const call: Call = {
      method: req.method,
      path,
      params: req.param(),
      query: req.query(),
      ...content,
      headers: req.raw.headers,
      language: service.getLanguage(req.raw) || 'en',
      platform: getPlatform(req.raw.headers, KEY),
      uid: service.getUserId(req.raw, this.world),
    }
    this.calls.push(call)

    const { lose, gateway, late, change = (data: unknown) => data } = this.getEvents(path)[0] ?? {}
    const simulatedResponse = await this.applyEvent(path, context, service)
    if (simulatedResponse) return simulatedResponse
    const createResponse = async () => {
      try {
        if (call.uid === undefined && !isPublic) throw service.signInRequired
        const route = findRoute(call.method, path)
        const result = await respond(call)
        const data = change(
          route && !(result instanceof RawResponse) ? removeUndocumentedFields(route, result) : result,
          call,
        )
        return data instanceof RawResponse ? context.json(data.body as object) : sendJson(200, 'success', data ?? null)
      } catch (error) {
        if (error instanceof RefusedResponse) return sendJson(error.code, error.message, error.data, error.status)
        console.error('[Sandbox]', call.method, call.path, error)
        return sendJson(500, 'The sandbox failed to answer', null, 500)
      }
    }
    if (!lose && !gateway) return createResponse()

    if (late) setTimeout(() => void createResponse(), late)
    else await createResponse()
    if (gateway) return context.json({ message: 'The upstream server is timing out' }, 504)
    // if the response is completely empty, the browser repeats the request on its own
    context.env.outgoing.writeHead(200).write(' ', () => context.env.incoming.socket.destroy())
    return RESPONSE_ALREADY_SENT
  }

  private getEvents(path: string) {
    return this.events.get(path) ?? this.events.get('*') ?? []
  }

  private async applyEvent(path: string, context: Context<Env>, { createResponseBody }: Service) {
    const events = this.getEvents(path)
    const event = events[0]
    if (!event) return
    if (event.times && --event.times === 0) events.shift()
    if (event.delay) await new Promise(resolve => setTimeout(resolve, event.delay))
    if (event.drop || event.truncateResponse) {
      context.env.incoming.socket.destroy()
      return context.body(null)
    }
    const status = (event.status ?? 200) as 200
    if (event.body !== undefined) return context.body(event.body, status)
    if (event.refuse !== undefined)
      return context.json(createResponseBody(event.code ?? 500, event.refuse, null), status)
    if (event.data !== undefined)
      return context.json(createResponseBody(event.code ?? 200, 'success', event.data), status)
  }
}
