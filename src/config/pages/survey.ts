import type { PageRecord } from './record'

export default {
  '/pages/survey/index': { signIn: true, bar: 'green', title: 'index.survey' },
  '/pages/survey/trader/index': { signIn: true, bar: 'green', title: 'index.survey' },
  '/pages/survey/supplier/index': { signIn: true, bar: 'green', title: 'index.survey' },
  '/pages/survey/student/index': { signIn: true, bar: 'green', title: 'index.survey' },
} as const satisfies Record<string, PageRecord>
