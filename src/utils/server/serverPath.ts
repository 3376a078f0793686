import { t } from '@/locale/translator'
import { RefusedError } from './errors'

declare const built: unique symbol

/**
 * A path of a server whose variable parts are encoded: see `serverPath`. It is put together when the request begins, so
 * that the request fails when a part is refused.
 */
export type ServerPath = (() => string) & { readonly [built]: true }

/** A path as it stands in the code, or one that `serverPath` has put together. Any other text does not compile. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- only a literal is a required name of a record
export type RequestPath<P extends string> = ({} extends Record<P, 1> ? never : P) | ServerPath

export const resolvePath = (path: string | ServerPath) => (typeof path === 'string' ? path : path())

/** One part of a path. Parts that would lead elsewhere are refused: ids can come from links that anybody may have written. */
function pathPart(value: string | number) {
  const part = encodeURIComponent(value)
  if (/^\.{0,2}$/.test(part)) throw new RefusedError(t('request.incompleteLink'))
  return part
}

/** Puts a path together: serverPath`address/detail/${id}`. */
export const serverPath = (texts: TemplateStringsArray, ...parts: (string | number)[]) => (() => String.raw(texts, ...parts.map(pathPart))) as ServerPath

/** The same for paths with `{names}` in the place of their parts. `fill` puts the encoded parts there. */
export const fillPathTemplate = <P extends Record<string, string | number>>(parts: P, fill: (encoded: Record<string, string>) => string) =>
  (() => fill(Object.fromEntries(Object.entries(parts).map(([name, part]) => [name, pathPart(part)])))) as ServerPath
