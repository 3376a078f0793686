import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { matchesSearch } from '@/utils/text/search'

/** What is asked most, in the order of the list, with the kind of question that it is. */
const QUESTIONS = {
  howToResetPassword: 'help.category.account',
  howToTrackOrder: 'help.category.order',
  returnPolicy: 'help.category.return',
  paymentMethods: 'help.category.payment',
  shippingTime: 'help.category.shipping',
  productQuality: 'help.category.product',
  technicalSupport: 'help.category.technical',
} as const
/** How many stand there before the user asks for all. */
export const FEATURED = 5

export interface Question {
  name: string
  type: string
  title: string
  content: string
}

export const questions = (): Question[] =>
  Object.entries(QUESTIONS).map(([name, category]) => ({
    name,
    type: t(category),
    title: t(`help.faqs.${name}` as TextKey),
    content: t(`help.faqs.${name}Answer` as TextKey),
  }))

export function search(all: readonly Question[], typed: string) {
  const wanted = typed.trim()
  return wanted ? all.filter(({ type, title, content }) => [type, title, content].some(text => matchesSearch(text, wanted))) : []
}
