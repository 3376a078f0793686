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

/** What a journey can make happen to a call instead of, or before, its answer. */
export interface Event {
  /** Milliseconds before anything is answered. */
  delay?: number
  /** The connection breaks without an answer. */
  drop?: true
  /** The connection breaks while the body is still on its way. */
  cut?: true
  /** The call is taken, but its answer is lost. */
  lose?: true
  /** The call is taken, but a gateway has given up waiting and answers in the server's place. */
  gateway?: true
  /** Milliseconds that the server goes on after such an end until the call is done. */
  late?: number
  refuse?: string
  code?: number
  /** Other data than the sandbox would give. */
  data?: unknown
  /** The data that the sandbox gives, in another form. */
  change?: (data: unknown, call: Call) => unknown
  /** A body that is sent as it stands. */
  body?: string
  status?: number
  /** For how many calls; all from now on unless given. */
  times?: number
}

/** How real servers fail now and then. On the console each is a word, for the next call of the path that follows it. */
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

/** The local backend: it serves the built app and answers as the real one would. */
export class Sandbox {
  readonly world: World
  readonly calls: Call[] = []
  private readonly events = new Map<string, Event[]>()
  private server?: ServerType
  url = ''
  /** Milliseconds by which the clock that its answers tell is ahead of this machine's: it moves with that of a journey's browser. */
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

  /** Calls of one path so far, oldest first. */
  asked(path: string) {
    return this.calls.filter(call => call.path === path)
  }

  /** From now on, calls of this path ("*" for every path) meet this event; a later event takes the place of an earlier one. */
  when(path: string, event: Event) {
    this.events.set(path, event.times ? [...(this.events.get(path) ?? []), event] : [event])
  }

  /** Calls of this path are answered as usual again. */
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
    // a browser sends a call again by itself when nothing at all came back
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
