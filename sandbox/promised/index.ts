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
 * The documented responses of the real servers by request. They are based only on the API description, not on the fields
 * that the app reads. In lists, the first row has all fields and the last row only the required ones. Texts that start
 * with "◆" have to be visible on the screens that load them.
 */
const promised: Record<string, unknown> = { ...account, ...restaurants, ...scanner, ...trade, ...travel, ...orders, ...ai, ...shop, ...promotions, ...wallet }
/** @public */
export const routes = Object.keys(promised)

const known = routes.map(route => ({ route, form: new RegExp(`^${route.replace(/:\w+/g, '[^/]+')}$`), names: route.split(':').length }))
/** Returns the documented response of a request; undefined if the app does not read it. */
export const routeOf = (method: string, path: string) => known.filter(({ form }) => form.test(`${method} ${path}`)).sort((a, b) => a.names - b.names)[0]?.route

/** Returns all variants of a response; the last has the fewest fields. @public */
export const formsOf = (route: string): unknown[] => (promised[route] instanceof Forms ? promised[route].all : [promised[route]])
export const barest = (route: string) => formsOf(route).at(-1)

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Objects whose keys are chosen by the server. */
const BY_NAME = new Set(['productValue', 'answers', 'jsConfig', 'paymentParams'])

/** Merges the fields of all values. */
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
      // amounts always have a currency, even if it is not documented
      return name in form || name === 'currency' ? [[name, cut(value, form[name])]] : []
    }),
  )
}

const shapes = new Map(routes.map(route => [route, joined([...formsOf(route), (ours as Record<string, unknown>)[route]])]))
/** Removes undocumented fields from a sandbox response, so that screens cannot depend on fields that the real server does not send. */
export const asPromised = (route: string, data: unknown) => cut(data, shapes.get(route))
