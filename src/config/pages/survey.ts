import type { PageRecord } from './record'

export default {
  '/pages/survey/index': { signIn: true, bar: 'green', title: 'index.survey' },
  '/pages/survey/trader/index': { bar: 'green', title: 'index.survey' },
  '/pages/survey/supplier/index': { bar: 'green', title: 'survey.supplier.pageTitle' },
  '/pages/survey/student/index': { bar: 'green', title: 'index.survey' },
  '/pages/survey/complete': { bar: 'green', title: 'index.survey' },
} as const satisfies Record<string, PageRecord>
