/** The map comes with the first plan that has places: by the time that it is opened, it is there. */
export const loadMap = () => import('./PlanMap.vue')
