/**
 * What the server sent, made into what its type says. A reader answers `undefined` for what cannot be used;
 * lists leave such rows out. The type of a record is that of its reader:
 *
 *     const restaurant = record({ rid: id, name: text }, { image: text, tags: list(text) })
 *     export type Restaurant = Read<typeof restaurant>
 */
export type Reader<T> = (value: unknown) => T | undefined
export type Read<R> = R extends Reader<infer T> ? T : never

/** Ids are the server's: handed back as they came. */
export type Id = number | string

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

/** A number counts as its text. */
export const text: Reader<string> = value => (typeof value === 'string' ? value : isNumber(value) ? String(value) : undefined)

/** A text that holds a number counts as that number. */
export const number: Reader<number> = value => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  return isNumber(read) ? read : undefined
}

/** 1, "1" and "true" count as true; 0, "0" and "false" as false. */
export const flag: Reader<boolean> = value =>
  typeof value === 'boolean' ? value : /^(1|true)$/.test(String(value)) ? true : /^(0|false)$/.test(String(value)) ? false : undefined

export const id: Reader<Id> = value => (isNumber(value) || (typeof value === 'string' && value !== '') ? value : undefined)

/** One of a few known words. */
export const oneOf =
  <const T extends string | number>(...known: T[]): Reader<T> =>
  value =>
    known.find(word => word === value)

/** The first reader that can use it. */
export const either =
  <A, B>(first: Reader<A>, second: Reader<B>): Reader<A | B> =>
  value =>
    first(value) ?? second(value)

/** A missing list is an empty one. */
export const list =
  <T>(row: Reader<T>) =>
  (value: unknown): T[] =>
    Array.isArray(value)
      ? value.flatMap(entry => {
          const read = row(entry)
          return read === undefined ? [] : [read]
        })
      : []

type Fields = Record<string, Reader<unknown>>
type Needed<F extends Fields> = { [K in keyof F]: Read<F[K]> }
type Optional<F extends Fields> = { [K in keyof F]?: Read<F[K]> }

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Unusable without one of the fields that it needs; any other field that is unusable is left out. */
export function record<N extends Fields, O extends Fields = Record<never, never>>(needed: N, optional?: O): Reader<Needed<N> & Optional<O>> {
  const musts = Object.entries(needed)
  const mays = Object.entries(optional ?? {})
  return value => {
    if (!isRecord(value)) return undefined
    // fields that no screen reads go along: some records are handed back to the server
    const result: Record<string, unknown> = { ...value }
    for (const [name, read] of musts) if ((result[name] = read(value[name])) === undefined) return undefined
    for (const [name, read] of mays) {
      const known = read(value[name])
      if (known === undefined) delete result[name]
      else result[name] = known
    }
    return result as Needed<N> & Optional<O>
  }
}

/** Entries by names that the server chooses. */
export const table =
  <T>(entry: Reader<T>): Reader<Record<string, T>> =>
  value =>
    Object.fromEntries(
      Object.entries(isRecord(value) ? value : {}).flatMap(([name, raw]) => {
        const read = entry(raw)
        return read === undefined ? [] : [[name, read]]
      }),
    )

/** One page of a list, as the backend delivers it; some calls answer with the rows alone. */
export interface Page<T> {
  list: T[]
  page?: number
  limit?: number
  total?: number
  totalPage?: number
}

export const page =
  <T>(row: Reader<T>): Reader<Page<T>> =>
  value => {
    const rows = list(row)
    if (!isRecord(value)) return { list: rows(value) }
    const counts = record({}, { page: number, limit: number, total: number, totalPage: number })(value)
    return { ...counts, list: rows(value.list) }
  }
