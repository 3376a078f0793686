/** All texts of the language, in the groups that `english.ts` names. */
export default Object.values(import.meta.glob<Record<string, unknown>>('./*.json', { eager: true, import: 'default' }))
