import ai from './ai'
import account from './account'
import { Forms } from './forms'
import orders from './orders'
import ours from './ours'
import promotions from './promotions'
import restaurants from './restaurants'
import scanner from './scanner'
import shop from './shop'
import trade from './trade'
import travel from './travel'
import wallet from './wallet'

/**
 * What the real servers have promised to answer, call by call, and nothing else: written from their description, never
 * from what the app reads. Of a list, the first row has all that a row can have, the last one no more than it must.
 * What begins with "◆" is read by whoever opens a screen that asks for it.
 */
const promised: Record<string, unknown> = { ...account, ...restaurants, ...scanner, ...trade, ...travel, ...orders, ...ai, ...shop, ...promotions, ...wallet }
/** @public */
export const routes = Object.keys(promised)

const known = routes.map(route => ({ route, form: new RegExp(`^${route.replace(/:\w+/g, '[^/]+')}$`), names: route.split(':').length }))
/** The row of a call; nothing where nobody reads the answer. */
export const routeOf = (method: string, path: string) => known.filter(({ form }) => form.test(`${method} ${path}`)).sort((a, b) => a.names - b.names)[0]?.route

/** All forms in which a call can be answered, the barest last. @public */
export const formsOf = (route: string): unknown[] => (promised[route] instanceof Forms ? promised[route].all : [promised[route]])
export const barest = (route: string) => formsOf(route).at(-1)

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Records by names that the server chooses. */
const BY_NAME = new Set(['productValue', 'answers', 'jsConfig', 'paymentParams'])

/** Everything that any of these can have. */
function joined(values: unknown[]): unknown {
  const some = values.filter(value => value !== undefined && value !== null)
  if (some.some(Array.isArray)) return [joined(some.flat())]
  if (!some.some(isRecord)) return some[0]
  const names = new Set(some.flatMap(value => (isRecord(value) ? Object.keys(value) : [])))
  return Object.fromEntries([...names].map(name => [name, joined(some.map(value => (value as Record<string, unknown>)[name]))]))
}

function cut(data: unknown, form: unknown): unknown {
  if (Array.isArray(data) && Array.isArray(form)) return data.map(row => cut(row, form[0]))
  if (!isRecord(data) || !isRecord(form)) return data
  return Object.fromEntries(
    Object.entries(data).flatMap(([name, value]) => {
      if (BY_NAME.has(name) && isRecord(value))
        return [[name, Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, cut(entry, joined(Object.values(form[name] ?? {})))]))]]
      // all money names its currency, promised or not
      return name in form || name === 'currency' ? [[name, cut(value, form[name])]] : []
    }),
  )
}

const shapes = new Map(routes.map(route => [route, joined([...formsOf(route), (ours as Record<string, unknown>)[route]])]))
/** An answer of this backend without what nobody has promised: what a screen is built on, the real server has too. */
export const asPromised = (route: string, data: unknown) => cut(data, shapes.get(route))
