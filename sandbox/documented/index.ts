import ai from './ai'
import account from './account'
import { ResponseVariants } from './responseVariants'
import orders from './orders'
import sandboxFields from './sandboxFields'
import promotions from './promotions'
import restaurants from './restaurants'
import scanner from './scanner'
import shop from './shop'
import trade from './trade'
import travel from './travel'
import wallet from './wallet'

/**
 * The documented responses of the real servers by request. They are based only on the API description, not on the
 * fields that the app reads. In lists, the first row has all fields and the last row only the required ones. Texts that
 * start with "◆" have to be visible on the screens that load them.
 */
const documentedResponses: Record<string, unknown> = {
  ...account,
  ...restaurants,
  ...scanner,
  ...trade,
  ...travel,
  ...orders,
  ...ai,
  ...shop,
  ...promotions,
  ...wallet,
}
/** @public */
export const routes = Object.keys(documentedResponses)

const routePatterns = routes.map(route => ({
  route,
  pattern: new RegExp(`^${route.replace(/:\w+/g, '[^/]+')}$`),
  parameterCount: route.split(':').length,
}))
/**
 * Returns the route of a request, which identifies its documented response; undefined if the app does not use that
 * response.
 */
export const findRoute = (method: string, path: string) =>
  routePatterns
    .filter(({ pattern }) => pattern.test(`${method} ${path}`))
    .sort((a, b) => a.parameterCount - b.parameterCount)[0]?.route

/** Returns all variants of a response; the last has the fewest fields. @public */
export const getResponseVariants = (route: string): unknown[] =>
  documentedResponses[route] instanceof ResponseVariants
    ? documentedResponses[route].variants
    : [documentedResponses[route]]
export const getMinimalResponse = (route: string) => getResponseVariants(route).at(-1)

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Fields that contain an object whose keys are chosen by the server. */
const DICTIONARIES = new Set(['productValue', 'answers', 'jsConfig', 'paymentParams'])

/** Returns a value that has the fields of all the given ones. */
function mergeFields(values: unknown[]): unknown {
  const present = values.filter(value => value !== undefined && value !== null)
  if (present.some(Array.isArray)) return [mergeFields(present.flat())]
  if (!present.some(isRecord)) return present[0]
  const names = new Set(present.flatMap(value => (isRecord(value) ? Object.keys(value) : [])))
  return Object.fromEntries(
    [...names].map(name => [name, mergeFields(present.map(value => (value as Record<string, unknown>)[name]))]),
  )
}

function pickDocumentedFields(data: unknown, documented: unknown): unknown {
  if (Array.isArray(data) && Array.isArray(documented)) return data.map(row => pickDocumentedFields(row, documented[0]))
  if (!isRecord(data) || !isRecord(documented)) return data
  return Object.fromEntries(
    Object.entries(data).flatMap(([name, value]) => {
      if (DICTIONARIES.has(name) && isRecord(value))
        return [
          [
            name,
            Object.fromEntries(
              Object.entries(value).map(([key, entry]) => [
                key,
                pickDocumentedFields(entry, mergeFields(Object.values(documented[name] ?? {}))),
              ]),
            ),
          ],
        ]
      // amounts always have a currency, even if it is not documented
      return name in documented || name === 'currency' ? [[name, pickDocumentedFields(value, documented[name])]] : []
    }),
  )
}

const fieldsByRoute = new Map(
  routes.map(route => [
    route,
    mergeFields([...getResponseVariants(route), (sandboxFields as Record<string, unknown>)[route]]),
  ]),
)
/**
 * Removes undocumented fields from a sandbox response, so that screens cannot depend on fields that the real server
 * does not send.
 */
export const removeUndocumentedFields = (route: string, data: unknown) =>
  pickDocumentedFields(data, fieldsByRoute.get(route))
