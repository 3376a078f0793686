/** A value that is accepted as any argument: an id, a query, a record or a photo. */
export const anything = Object.assign(new File([], 'photo.jpg'), { page: 1, limit: 10, postId: 1, content: 'Hello', ids: [1], image: new File([], 'photo.jpg') })

type Call = (...values: unknown[]) => unknown
const isCall = (value: unknown): value is Call => typeof value === 'function'

/** All functions exported by `api/`, with their names. */
export const everyCall = Object.entries(import.meta.glob<Record<string, unknown>>(['../api/*.ts', '!../api/*.test.ts'], { eager: true })).flatMap(([file, module]) =>
  Object.entries(module).flatMap(([name, call]) => (isCall(call) ? [{ name: `${name} of ${file.replace('../api/', '')}`, call }] : [])),
)
