/**
 * Loads the map component. Called as soon as a plan has places, so that its map shows without delay when the user opens
 * it.
 */
export const loadPlanMap = () => import('./AIPlanMap.vue')
