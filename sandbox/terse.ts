/**
 * Real servers leave out whatever they need not say. One tour and one product here are told of like that, with all that
 * comes of them: the app has to know from elsewhere what was bought, what it cost and in which currency.
 */
export const TERSE = { tour: 18, product: 13 }

/** The fields that a record cannot do without. */
export const only = <T extends object, K extends keyof T>(of: T, ...fields: K[]) => Object.fromEntries(fields.map(field => [field, of[field]])) as Pick<T, K>
