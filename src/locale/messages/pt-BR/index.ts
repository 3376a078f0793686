/** All texts of the language, in the same groups as in `english.ts`. */
export default Object.values(import.meta.glob<Record<string, unknown>>('./*.json', { eager: true, import: 'default' }))
