/**
 * Schemas validate and convert data from the server. A schema is a function that returns `undefined` for unusable
 * values; lists leave those out. The type of a record is inferred from its schema, which lists the required fields
 * first:
 *
 *     const restaurantSchema = record({ rid: id, name: text, tags: list(text) }, { image: text })
 *     export type Restaurant = Infer<typeof restaurantSchema>
 */
export type Schema<T> = (value: unknown) => T | undefined
export type AnySchema = Schema<unknown>
export type Infer<R> = R extends Schema<infer T> ? T : never

/** The id of a record, as a number or a text: ids are sent back to the server exactly as received. */
export type Id = number | string

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

/** Reads a text or a number as a text. Amounts are texts too: "12.50" keeps its decimals. */
export const text: Schema<string> = value =>
  typeof value === 'string' ? value : isNumber(value) ? String(value) : undefined

/** Reads a text that is not blank. */
export const nonBlankText: Schema<string> = value => text(value)?.trim() || undefined

/** Reads a number, also one that is sent as text, such as "12.5". */
export const number: Schema<number> = value => {
  const result = typeof value === 'string' && value.trim() ? Number(value) : value
  return isNumber(result) ? result : undefined
}

/** Reads a boolean: 1, "1" and "true" count as true; 0, "0" and "false" as false. */
export const flag: Schema<boolean> = value =>
  typeof value === 'boolean'
    ? value
    : /^(1|true)$/.test(String(value))
      ? true
      : /^(0|false)$/.test(String(value))
        ? false
        : undefined

export const id: Schema<Id> = value =>
  isNumber(value) || (typeof value === 'string' && value !== '') ? value : undefined

/** Reads a time without converting it: seconds, milliseconds or a date. `formatTime` accepts them all. */
export const rawTime: Schema<number | string> = id

/**
 * Creates a schema for times that are sent as milliseconds, seconds or a date. `toTimestamp` converts the parts of a
 * date without a time zone, such as "2027-01-31 09:05:00".
 */
const createTimeSchema = (toTimestamp: typeof Date.UTC): Schema<number> => {
  const parseDate = (date: string) => {
    const [year, month, day, ...clock] =
      /^\s*(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[\sT]+(\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.\d+)?)?)?\s*$/
        .exec(date)
        ?.slice(1)
        .map(Number) ?? []
    return year ? toTimestamp(year, month! - 1, day, ...clock.map(part => part || 0)) : Date.parse(date)
  }
  return value => {
    const time = number(value) ?? (typeof value === 'string' ? parseDate(value) : 0)
    if (!(time > 0)) return undefined
    // smaller numbers are seconds
    return time >= 1e12 ? time : time * 1000
  }
}

/** Reads a time as milliseconds. Dates without a time zone are in that of the phone. */
export const milliseconds = createTimeSchema((year, month = 0, ...rest) => new Date(year, month, ...rest).getTime())

/** Like `milliseconds`, but dates without a time zone are in UTC, as in messages. */
export const utcMilliseconds = createTimeSchema(Date.UTC)

/** Reads one of the given values. */
export const oneOf =
  <const T extends string | number>(...allowedValues: T[]): Schema<T> =>
  value =>
    allowedValues.find(allowed => allowed === value)

/**
 * Reads a value, or returns a default if it is missing or unusable. The default is `null` where a record may not exist.
 */
export const withDefault =
  <T, F extends T | null>(read: Schema<T>, defaultValue: F): Schema<T | Extract<F, null>> =>
  value =>
    read(value) ?? (defaultValue as T | Extract<F, null>)

/** Accepts a value that matches one of two schemas, and tries the first one first. */
export const either =
  <A, B>(first: Schema<A>, second: Schema<B>): Schema<A | B> =>
  value =>
    first(value) ?? second(value)

/** Reads a list without its unusable entries. A missing list is empty. */
export const list =
  <T>(row: Schema<T>) =>
  (value: unknown): T[] =>
    Array.isArray(value)
      ? value.flatMap(entry => {
          const result = row(entry)
          return result === undefined ? [] : [result]
        })
      : []

type Fields = Record<string, Schema<unknown>>
type Flat<T> = { [K in keyof T]: T[K] } & {}
type Row<N extends Fields, O extends Fields> = Flat<{ [K in keyof N]: Infer<N[K]> } & { [K in keyof O]?: Infer<O[K]> }>

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reads a record. It is unusable if one of the `needed` fields is; unusable `optional` fields are left out. */
export function record<N extends Fields, O extends Fields = Record<never, never>>(
  needed: N,
  optional?: O,
): Schema<Row<N, O>> {
  const neededFields = Object.entries(needed)
  const optionalFields = Object.entries(optional ?? {})
  return value => {
    if (!isRecord(value)) return undefined
    // keeps unknown fields: some records are sent back to the server
    const result: Record<string, unknown> = { ...value }
    for (const [name, read] of neededFields) if ((result[name] = read(value[name])) === undefined) return undefined
    for (const [name, read] of optionalFields) {
      const fieldValue = read(value[name])
      if (fieldValue === undefined) delete result[name]
      else result[name] = fieldValue
    }
    return result as Row<N, O>
  }
}

/** Reads an object whose keys are chosen by the server, such as prices by variant. */
export const dictionary =
  <T>(entry: Schema<T>): Schema<Record<string, T>> =>
  value =>
    Object.fromEntries(
      Object.entries(isRecord(value) ? value : {}).flatMap(([name, raw]) => {
        const result = entry(raw)
        return result === undefined ? [] : [[name, result]]
      }),
    )

/** The query of a paged list. `page` starts at 1, and `limit` is the number of rows per page. */
export interface Paging {
  page: number
  limit: number
}

export interface PagedResponse<T> {
  list: T[]
  /** Number of rows received, including unusable ones, to recognise the last page. Missing if no list was received. */
  receivedCount?: number
  total?: number
  totalPage?: number
}

/** Reads one page of a list, which the backend sends either with counts or as rows alone. */
export const page =
  <T>(row: Schema<T>) =>
  (value: unknown): PagedResponse<T> => {
    const { list: rows, total, totalPage }: Record<string, unknown> = isRecord(value) ? value : { list: value }
    return {
      list: list(row)(rows),
      receivedCount: Array.isArray(rows) ? rows.length : undefined,
      total: number(total),
      totalPage: number(totalPage),
    }
  }
