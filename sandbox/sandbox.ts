import { readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { fileURLToPath } from 'node:url'
import { serve, type HttpBindings, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono, type Context } from 'hono'
import { compress } from 'hono/compress'
import { aiTravel } from './aiTravel/service'
import { features } from './answers'
import { drawTile } from './mapTiles'
import { takePhoto } from './pictures'
import { asPromised, routeOf } from './promised'
import { envelope, headerFault, MUST_SIGN_IN, platformOf, Raw, readBody, refuse, Refusal, type Call, type Service } from './protocol'
import { webSite } from './webSite'
import { World } from './world'

/** Changes the response to a request, or simulates a connection error. */
export interface Event {
  /** Delay before the response, in milliseconds. */
  delay?: number
  /** Closes the connection without processing the request. */
  drop?: true
  /** Closes the connection in the middle of the response body. */
  cut?: true
  /** Processes the request but drops the response. */
  lose?: true
  /** Processes the request but returns a gateway timeout. */
  gateway?: true
  /** Milliseconds until the request is processed after such an error. */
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

/** Typical errors of real servers. On the console, enter one of these words and a path to apply it to the next request. */
const careless: Record<string, [meaning: string, event: Event]> = {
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
  fault: ({ headers }, now) => headerFault(headers, KEY, now),
  userOf: ({ headers }, { tokens }) => tokens.get(headers.get('Authori-zation') ?? ''),
  languageOf: ({ headers }) => headers.get('CH-X-Language'),
  say: envelope,
  wantsSignIn: new Refusal('Your sign-in has ended, please sign in again', MUST_SIGN_IN),
}

type Env = { Bindings: HttpBindings }

/** The local backend: it serves the built app and simulates the real server. */
export class Sandbox {
  readonly world: World
  readonly calls: Call[] = []
  private readonly events = new Map<string, Event[]>()
  private server?: ServerType
  url = ''
  /** Milliseconds by which the server's clock is ahead of this machine's. It follows the browser's clock in journeys. */
  clockAhead = 0

  constructor(say?: (line: string) => void) {
    this.world = new World(say)
    for (const [word, [meaning, event]] of Object.entries(careless)) {
      this.world.onWord(word, `PATH: ${meaning}`, (address = '') => {
        const path = address.replace(/^\S*(\/front\/|\/v1\/)|^\/|\?.*/g, '') || refuse('Which path? "order/create", say')
        this.when(path, { ...event, times: 1 })
        return `${path}: ${meaning}`
      })
    }
  }

  /** Returns all requests to a path, oldest first. */
  asked(path: string) {
    return this.calls.filter(call => call.path === path)
  }

  /** Applies an event to future requests to a path ("*" for all paths) and replaces any earlier event. */
  when(path: string, event: Event) {
    this.events.set(path, event.times ? [...(this.events.get(path) ?? []), event] : [event])
  }

  /** Restores the normal responses of a path. */
  calm(path: string) {
    this.events.delete(path)
  }

  async start(port = 0) {
    const app = new Hono<Env>()
    app.use(async (context, next) => {
      await next()
      if (this.clockAhead) context.header('date', new Date(Date.now() + this.clockAhead).toUTCString())
    })
    app.get('/pictures/sent/:index', async context => {
      const file = this.world.files[Number(context.req.param('index'))]
      return file ? context.body(await file.arrayBuffer(), 200, { 'content-type': file.type }) : context.notFound()
    })
    app.get('/pictures/:kind/:seed', async context => {
      const photo = await takePhoto(context.req.param('kind'), context.req.param('seed').replace(/\.jpg$/, ''))
      return context.body(photo, 200, { 'content-type': 'image/jpeg', 'cache-control': 'max-age=86400' })
    })
    app.get('/map/:z/:x/:y', ({ req, body }) =>
      body(drawTile(Number(req.param('z')), Number(req.param('x')), Number.parseInt(req.param('y'))), 200, { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=86400' }),
    )
    app.route('/', webSite)
    app.all('/api/front/health-check/', async context => (await this.meetEvent('health-check/', context, backend)) ?? context.json({ status: 'ok' }))
    for (const service of [backend, aiTravel]) {
      for (const feature of service.features) {
        for (const [route, answer] of Object.entries(feature(this.world))) {
          const [method = '', path = ''] = route.split(' ')
          const [give, isOpen] = typeof answer === 'function' ? [answer, false] : [answer.open, true]
          app.on(method, `${service.root}${path}`, context => this.handle(context, service, give, isOpen))
        }
      }
      app.all(`${service.root}*`, context =>
        this.handle(
          context,
          service,
          () => {
            throw new Refusal(`The sandbox does not know ${context.req.method} ${context.req.path}`, 404)
          },
          true,
        ),
      )
    }
    app.route('/api/paypal', this.world.paypal.pages())
    app.use(compress())
    app.use('/assets/*', async (context, next) => {
      await next()
      context.header('cache-control', 'max-age=31536000, immutable')
    })
    app.use(serveStatic({ root: dist }))

    await new Promise<void>((resolve, reject) => {
      this.server = serve({ fetch: app.fetch, port, hostname: process.env.HOST ?? '127.0.0.1' }, () => resolve())
      this.server.on('error', reject)
    })
    this.url = `http://127.0.0.1:${(this.server!.address() as AddressInfo).port}`
    return this
  }

  async stop() {
    const server = this.server
    if (!server) return
    if ('closeAllConnections' in server) server.closeAllConnections()
    await new Promise(resolve => server.close(resolve))
  }

  private async handle(context: Context<Env>, service: Service, give: (call: Call) => unknown, isOpen: boolean) {
    const { req } = context
    const path = req.path.replace(service.root, '')
    if (this.eventsOf(path)[0]?.cut) return (await this.meetEvent(path, context, service))!
    const say = (code: number, message: string, data: unknown = null, status = 200) => context.json(service.say(code, message, data), status as 200)

    const fault = service.fault(req.raw, Date.now() + this.clockAhead)
    if (fault) return say(400, fault, null, 400)
    let read: Pick<Call, 'body' | 'files'>
    try {
      read = await readBody(req.raw)
    } catch {
      return say(400, 'The body cannot be read', null, 400)
    }
    const call: Call = {
      method: req.method,
      path,
      params: req.param(),
      query: req.query(),
      ...read,
      headers: req.raw.headers,
      language: service.languageOf(req.raw) || 'en',
      platform: platformOf(req.raw.headers, KEY),
      uid: service.userOf(req.raw, this.world),
    }
    this.calls.push(call)

    const { lose, gateway, late, change = (data: unknown) => data } = this.eventsOf(path)[0] ?? {}
    const happened = await this.meetEvent(path, context, service)
    if (happened) return happened
    const answer = async () => {
      try {
        if (call.uid === undefined && !isOpen) throw service.wantsSignIn
        const route = routeOf(call.method, path)
        const given = await give(call)
        const data = change(route && !(given instanceof Raw) ? asPromised(route, given) : given, call)
        return data instanceof Raw ? context.json(data.body as object) : say(200, 'success', data ?? null)
      } catch (error) {
        if (error instanceof Refusal) return say(error.code, error.message, error.data, error.status)
        console.error('[Sandbox]', call.method, call.path, error)
        return say(500, 'The sandbox failed to answer', null, 500)
      }
    }
    if (!lose && !gateway) return answer()

    if (late) setTimeout(() => void answer(), late)
    else await answer()
    if (gateway) return context.json({ message: 'The upstream server is timing out' }, 504)
    // if the response is completely empty, the browser repeats the request on its own
    context.env.outgoing.writeHead(200).write(' ', () => context.env.incoming.socket.destroy())
    return RESPONSE_ALREADY_SENT
  }

  private eventsOf(path: string) {
    return this.events.get(path) ?? this.events.get('*') ?? []
  }

  private async meetEvent(path: string, context: Context<Env>, { say }: Service) {
    const waiting = this.eventsOf(path)
    const event = waiting[0]
    if (!event) return
    if (event.times && --event.times === 0) waiting.shift()
    if (event.delay) await new Promise(resolve => setTimeout(resolve, event.delay))
    if (event.drop || event.cut) {
      context.env.incoming.socket.destroy()
      return context.body(null)
    }
    const status = (event.status ?? 200) as 200
    if (event.body !== undefined) return context.body(event.body, status)
    if (event.refuse !== undefined) return context.json(say(event.code ?? 500, event.refuse, null), status)
    if (event.data !== undefined) return context.json(say(event.code ?? 200, 'success', event.data), status)
  }
}
