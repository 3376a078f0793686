/** Called as soon as a plan has places, so that the map is ready when the plan is opened. */
export const loadMap = () => import('./PlanMap.vue')
