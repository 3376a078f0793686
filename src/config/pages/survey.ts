import type { PageRecord } from './record'

export default {
  '/pages/survey/index': { bar: 'green', title: 'index.survey' },
  '/pages/survey/trader/index': { bar: 'green', title: 'index.survey' },
  '/pages/survey/supplier/index': { bar: 'green', title: 'index.survey' },
  '/pages/survey/student/index': { bar: 'green', title: 'index.survey' },
} as const satisfies Record<string, PageRecord>
