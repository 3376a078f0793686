/**
 * Readers validate and convert data from the server. They return `undefined` for unusable values, and lists leave those
 * out. The type of a record is inferred from its reader; the fields that it always has come first:
 *
 *     const restaurant = record({ rid: id, name: text, tags: list(text) }, { image: text })
 *     export type Restaurant = Read<typeof restaurant>
 */
export type Reader<T> = (value: unknown) => T | undefined
export type AnyReader = Reader<unknown>
export type Read<R> = R extends Reader<infer T> ? T : never

/** Ids are sent back to the server exactly as received. */
export type Id = number | string

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

/** Reads a text or a number as a text. Amounts are texts too: "12.50" keeps its decimals. */
export const text: Reader<string> = value => (typeof value === 'string' ? value : isNumber(value) ? String(value) : undefined)

/** Reads a text that is not blank. */
export const filled: Reader<string> = value => text(value)?.trim() || undefined

/** Reads a number, or a text that contains one. */
export const number: Reader<number> = value => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  return isNumber(read) ? read : undefined
}

/** 1, "1" and "true" count as true; 0, "0" and "false" as false. */
export const flag: Reader<boolean> = value => (typeof value === 'boolean' ? value : /^(1|true)$/.test(String(value)) ? true : /^(0|false)$/.test(String(value)) ? false : undefined)

export const id: Reader<Id> = value => (isNumber(value) || (typeof value === 'string' && value !== '') ? value : undefined)

/** Seconds, milliseconds or a date, not converted: `formatTime` accepts them all. */
export const moment: Reader<number | string> = id

/** Reads milliseconds, seconds or a date. `toTimestamp` converts the parts of a date without a time zone, such as "2027-01-31 09:05:00". */
const momentReader = (toTimestamp: typeof Date.UTC): Reader<number> => {
  const parseDate = (date: string) => {
    const [year, month, day, ...clock] = /^\s*(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[\sT]+(\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.\d+)?)?)?\s*$/.exec(date)?.slice(1).map(Number) ?? []
    return year ? toTimestamp(year, month! - 1, day, ...clock.map(part => part || 0)) : Date.parse(date)
  }
  return value => {
    const read = number(value) ?? (typeof value === 'string' ? parseDate(value) : 0)
    if (!(read > 0)) return undefined
    return read >= 1e12 ? read : read * 1000
  }
}

/** Reads a time as milliseconds. Dates without a time zone are in the phone's. */
export const milliseconds = momentReader((year, month = 0, ...rest) => new Date(year, month, ...rest).getTime())

/** Like `milliseconds`, but dates without a time zone are in UTC, as in messages. */
export const utcMilliseconds = momentReader(Date.UTC)

/** Reads one of the given values. */
export const oneOf =
  <const T extends string | number>(...known: T[]): Reader<T> =>
  value =>
    known.find(word => word === value)

/** Replaces missing values with a default; `null` where a record may not exist. */
export const or =
  <T, F extends T | null>(read: Reader<T>, otherwise: F): Reader<T | Extract<F, null>> =>
  value =>
    read(value) ?? (otherwise as T | Extract<F, null>)

/** Uses the first reader that accepts the value. */
export const either =
  <A, B>(first: Reader<A>, second: Reader<B>): Reader<A | B> =>
  value =>
    first(value) ?? second(value)

/** Reads a list without its unusable entries. A missing list is empty. */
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

/** Reads a record. It is unusable if one of the `needed` fields is; unusable `optional` fields are left out. */
export function record<N extends Fields, O extends Fields = Record<never, never>>(needed: N, optional?: O): Reader<Row<N, O>> {
  const neededFields = Object.entries(needed)
  const optionalFields = Object.entries(optional ?? {})
  return value => {
    if (!isRecord(value)) return undefined
    // keeps unknown fields: some records are sent back to the server
    const result: Record<string, unknown> = { ...value }
    for (const [name, read] of neededFields) if ((result[name] = read(value[name])) === undefined) return undefined
    for (const [name, read] of optionalFields) {
      const known = read(value[name])
      if (known === undefined) delete result[name]
      else result[name] = known
    }
    return result as Row<N, O>
  }
}

/** Reads a record whose keys are chosen by the server. */
export const table =
  <T>(entry: Reader<T>): Reader<Record<string, T>> =>
  value =>
    Object.fromEntries(
      Object.entries(isRecord(value) ? value : {}).flatMap(([name, raw]) => {
        const read = entry(raw)
        return read === undefined ? [] : [[name, read]]
      }),
    )

/** `page` starts at 1. */
export interface Paging {
  page: number
  limit: number
}

export interface Page<T> {
  list: T[]
  /** Number of rows received, including unusable ones: a short page is the last. Missing if no list was received. */
  receivedCount?: number
  total?: number
  totalPage?: number
}

/** Reads a page, which the backend sends either with counts or as rows alone. */
export const page =
  <T>(row: Reader<T>) =>
  (value: unknown): Page<T> => {
    const { list: rows, total, totalPage }: Record<string, unknown> = isRecord(value) ? value : { list: value }
    return { list: list(row)(rows), receivedCount: Array.isArray(rows) ? rows.length : undefined, total: number(total), totalPage: number(totalPage) }
  }
