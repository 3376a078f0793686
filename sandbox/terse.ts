/**
 * The ids of a tour and a product for which the sandbox returns only the required fields, as real servers may do. Their
 * orders are affected too: the app has to get the name, price and currency from elsewhere.
 */
export const MINIMAL_RECORD_IDS = { tour: 18, product: 13 }

/** Returns an object with only the given fields. */
export const pickFields = <T extends object, K extends keyof T>(record: T, ...fields: K[]) =>
  Object.fromEntries(fields.map(field => [field, record[field]])) as Pick<T, K>
