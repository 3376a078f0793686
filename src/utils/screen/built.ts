import type { PagePath } from '@/config/pages'

const files = Object.keys(import.meta.glob('/src/pages/**/[a-z]*.vue'))

/** Whether a route has its screen yet. */
export const isBuilt = (path: PagePath) => files.includes(`/src${path}.vue`)
