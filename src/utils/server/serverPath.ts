declare const built: unique symbol

/** A path of a server whose variable parts are encoded: see `serverPath`. */
export type ServerPath = string & { readonly [built]: true }

/** A path as it stands in the code, or one that `serverPath` has put together. Any other text does not compile. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- only a literal is a required name of a record
export type PathOf<P extends string> = ({} extends Record<P, 1> ? never : P) | ServerPath

/** One part of a path. Parts that would lead elsewhere are refused: ids can come from links that anybody may have written. */
export function pathPart(value: string | number) {
  const part = encodeURIComponent(value)
  if (/^\.{0,2}$/.test(part)) throw new RangeError(`No part of a path: "${value}"`)
  return part
}

/** Puts a path together: serverPath`address/detail/${id}`. */
export const serverPath = (texts: TemplateStringsArray, ...parts: (string | number)[]) => String.raw(texts, ...parts.map(pathPart)) as ServerPath
