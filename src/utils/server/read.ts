/**
 * What the server sent, made into what its type says. A reader answers `undefined` for what cannot be used;
 * lists leave such rows out. The type of a record is that of its reader, what it always has first:
 *
 *     const restaurant = record({ rid: id, name: text, tags: list(text) }, { image: text })
 *     export type Restaurant = Read<typeof restaurant>
 */
export type Reader<T> = (value: unknown) => T | undefined
export type AnyReader = Reader<unknown>
export type Read<R> = R extends Reader<infer T> ? T : never

/** Ids are the server's: handed back as they came. */
export type Id = number | string

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

/** A number counts as its text. Amounts are texts too: "12.50" keeps its decimals. */
export const text: Reader<string> = value => (typeof value === 'string' ? value : isNumber(value) ? String(value) : undefined)

/** A text with something in it. */
export const filled: Reader<string> = value => text(value)?.trim() || undefined

/** A text that holds a number counts as that number. */
export const number: Reader<number> = value => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  return isNumber(read) ? read : undefined
}

/** 1, "1" and "true" count as true; 0, "0" and "false" as false. */
export const flag: Reader<boolean> = value => (typeof value === 'boolean' ? value : /^(1|true)$/.test(String(value)) ? true : /^(0|false)$/.test(String(value)) ? false : undefined)

export const id: Reader<Id> = value => (isNumber(value) || (typeof value === 'string' && value !== '') ? value : undefined)

/** Seconds, milliseconds or a date, as it came: `formatTime` reads them all. */
export const moment: Reader<number | string> = id

/** Reads milliseconds, seconds or a date. `at` says which moment a date without a zone, such as "2027-01-31 09:05:00", stands for. */
const momentReader = (at: typeof Date.UTC): Reader<number> => {
  const written = (date: string) => {
    const [year, month, day, ...clock] = /^\s*(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[\sT]+(\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.\d+)?)?)?\s*$/.exec(date)?.slice(1).map(Number) ?? []
    return year ? at(year, month! - 1, day, ...clock.map(part => part || 0)) : Date.parse(date)
  }
  return value => {
    const read = number(value) ?? (typeof value === 'string' ? written(value) : 0)
    if (!(read > 0)) return undefined
    return read >= 1e12 ? read : read * 1000
  }
}

/** A moment in milliseconds, whether the server wrote them, seconds, or a date. A date without a zone is in the phone's. */
export const milliseconds = momentReader((year, month = 0, ...rest) => new Date(year, month, ...rest).getTime())

/** The same where the server writes dates in UTC, as it does for messages. */
export const utcMilliseconds = momentReader(Date.UTC)

/** One of a few known words. */
export const oneOf =
  <const T extends string | number>(...known: T[]): Reader<T> =>
  value =>
    known.find(word => word === value)

/** What stands in for what is missing; `null` where a record may not exist. */
export const or =
  <T, F extends T | null>(read: Reader<T>, otherwise: F): Reader<T | Extract<F, null>> =>
  value =>
    read(value) ?? (otherwise as T | Extract<F, null>)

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
type Flat<T> = { [K in keyof T]: T[K] } & {}
type Row<N extends Fields, O extends Fields> = Flat<{ [K in keyof N]: Read<N[K]> } & { [K in keyof O]?: Read<O[K]> }>

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Unusable without one of the fields that it always has; any other field that is unusable is left out. */
export function record<N extends Fields, O extends Fields = Record<never, never>>(needed: N, optional?: O): Reader<Row<N, O>> {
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
    return result as Row<N, O>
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

/** Which page of a list is asked for, from 1, and how many rows it has. */
export interface Paging {
  page: number
  limit: number
}

/** One page of a list. */
export interface Page<T> {
  list: T[]
  /** Rows as they came, unusable ones included: a short page is the last. Nothing when no list came. */
  receivedCount?: number
  total?: number
  totalPage?: number
}

/** The backend sends a page with its counts, or its rows alone. */
export const page =
  <T>(row: Reader<T>) =>
  (value: unknown): Page<T> => {
    const { list: rows, total, totalPage }: Record<string, unknown> = isRecord(value) ? value : { list: value }
    return { list: list(row)(rows), receivedCount: Array.isArray(rows) ? rows.length : undefined, total: number(total), totalPage: number(totalPage) }
  }
