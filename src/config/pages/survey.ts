import type { PageConfig } from './pageConfig'

export default {
  '/pages/survey/index': { signIn: true, titleBar: 'green', title: 'index.survey' },
  '/pages/survey/trader/index': { titleBar: 'green', title: 'index.survey' },
  '/pages/survey/supplier/index': { titleBar: 'green', title: 'survey.supplier.pageTitle' },
  '/pages/survey/student/index': { titleBar: 'green', title: 'index.survey' },
  '/pages/survey/complete': { titleBar: 'green', title: 'index.survey' },
} as const satisfies Record<string, PageConfig>
