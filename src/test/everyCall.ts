/** A value that is accepted as any argument: an id, a query, a record or a photo. */
export const anyArgument = Object.assign(new File([], 'photo.jpg'), {
  page: 1,
  limit: 10,
  postId: 1,
  content: 'Hello',
  ids: [1],
  image: new File([], 'photo.jpg'),
})

type AnyFunction = (...values: unknown[]) => unknown
const isFunction = (value: unknown): value is AnyFunction => typeof value === 'function'

/** All functions exported by `api/`, with their names. */
export const apiFunctions = Object.entries(
  import.meta.glob<Record<string, unknown>>(['../api/*.ts', '!../api/*.test.ts'], { eager: true }),
).flatMap(([file, module]) =>
  Object.entries(module).flatMap(([name, call]) =>
    isFunction(call) ? [{ name: `${name} of ${file.replace('../api/', '')}`, call }] : [],
  ),
)
