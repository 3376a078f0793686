import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { matchesSearch } from '@/utils/text/search'

/** The frequently asked questions in display order, with their categories. */
const QUESTION_CATEGORIES = {
  howToResetPassword: 'help.category.account',
  howToTrackOrder: 'help.category.order',
  returnPolicy: 'help.category.return',
  paymentMethods: 'help.category.payment',
  shippingTime: 'help.category.shipping',
  productQuality: 'help.category.product',
  technicalSupport: 'help.category.technical',
} as const
/** The number of questions shown until the user taps "See all". */
export const COLLAPSED_QUESTION_COUNT = 5

export interface HelpQuestion {
  /** Identifies the question; part of its message keys. */
  name: string
  /** The translated category. */
  type: string
  title: string
  /** The answer. */
  content: string
}

export const getQuestions = (): HelpQuestion[] =>
  Object.entries(QUESTION_CATEGORIES).map(([name, category]) => ({
    name,
    type: t(category),
    title: t(`help.faqs.${name}` as TextKey),
    content: t(`help.faqs.${name}Answer` as TextKey),
  }))

/** Returns the questions that contain the query in their category, title or answer; none for an empty query. */
export function searchQuestions(questions: readonly HelpQuestion[], query: string) {
  const trimmedQuery = query.trim()
  return trimmedQuery
    ? questions.filter(({ type, title, content }) =>
        [type, title, content].some(text => matchesSearch(text, trimmedQuery)),
      )
    : []
}
