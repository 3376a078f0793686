import { t } from '@/locale/translator'
import { RefusedError } from './errors'

declare const isBuilt: unique symbol

/**
 * A path whose variable parts are encoded: see `serverPath`. It is built when the request starts, so that an invalid
 * part makes the request fail.
 */
export type ServerPath = (() => string) & { readonly [isBuilt]: true }

/** A literal path, or one built by `serverPath`. Other strings do not compile. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- `Record` requires a key only if it is a literal
export type RequestPath<P extends string> = ({} extends Record<P, 1> ? never : P) | ServerPath

export const resolvePath = (path: string | ServerPath) => (typeof path === 'string' ? path : path())

/**
 * Encodes one part of a path. Refuses parts that would lead to another path: ids may come from links that anybody can
 * write.
 */
function encodePathPart(value: string | number) {
  const part = encodeURIComponent(value)
  if (/^\.{0,2}$/.test(part)) throw new RefusedError(t('request.incompleteLink'))
  return part
}

/** Builds a path: serverPath`address/detail/${id}`. */
export const serverPath = (texts: TemplateStringsArray, ...parts: (string | number)[]) =>
  (() => String.raw(texts, ...parts.map(encodePathPart))) as ServerPath

/** Like `serverPath`, for paths with `{names}`. `fill` inserts the encoded parts. */
export const fillPathTemplate = <P extends Record<string, string | number>>(
  parts: P,
  fill: (encoded: Record<string, string>) => string,
) =>
  (() =>
    fill(Object.fromEntries(Object.entries(parts).map(([name, part]) => [name, encodePathPart(part)])))) as ServerPath
