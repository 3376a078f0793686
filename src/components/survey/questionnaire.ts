import { validateCallingCode } from '@/components/form/phone'
import { toDateLocale } from '@/locale/language'
import type { TextKey } from '@/locale/english'
import { t, translator } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'

export interface Option {
  value: string
  /** Where the words of its value would not do. */
  title?: () => string
  /** What the word stands for, beside it. */
  range?: string
}

export interface Question {
  /** Names the answer. */
  name: string
  type: 'text' | 'tel' | 'email' | 'url' | 'country' | 'date' | 'single' | 'multi' | 'range' | 'textarea'
  required?: boolean
  options?: readonly Option[]
  maxlength?: number
  /** For a number: its bounds, how far the slider moves at a time, and what is counted. */
  min?: number
  max?: number
  step?: number
  unit?: string
}

/** By its id, with those of what belongs to it. */
export interface Category {
  id: string
  subCategories: readonly string[]
}

export interface QuestionnaireStep {
  id: string
  title: string
  description?: string
  component: 'basic-info' | 'product-category' | 'info' | 'transaction-capability' | 'lead-capture'
  fields?: readonly Question[]
  categories?: readonly Category[]
  /** The most categories that may be chosen. */
  maxSelections?: number
}

/** What is chosen of a category. */
export interface ChosenCategory {
  id: string
  name: string
  subCategories: { id: string; name: string }[]
}

export type Answer = string | number | string[] | ChosenCategory[] | Record<string, string>
export type Answers = Record<string, Answer | undefined>

/** The chosen categories stand among the answers under this name. */
export const CATEGORIES = 'categories'

const camel = (name: string) => name.replace(/[_-](\w)/g, (_, letter: string) => letter.toUpperCase())

/** What the questionnaires call a thing: an option, a category. */
export const translateValue = (value: string) => t(`survey.words.${camel(value)}` as TextKey)
export const getQuestionLabel = ({ name }: Question) => t(`survey.fields.${camel(name)}` as TextKey)
export const getOptionTitle = ({ value, title }: Option) => title?.() ?? translateValue(value)

/** Options whose words are those of their values. */
export const options = (values: string): Option[] => values.split(' ').map(value => ({ value }))

const numbers = (style: Intl.NumberFormatOptions) => new Intl.NumberFormat(toDateLocale(translator.locale), style)
/** "2–4 weeks"; with an open end ">3 months", with an open beginning "<1 year". */
function span(format: Intl.NumberFormat, from: number, to: number) {
  if (!from) return `<${format.format(to)}`
  if (to === Infinity) return `>${format.format(from)}`
  return from === to ? format.format(from) : format.formatRange(from, to)
}
export const time = (value: string, from: number, to: number, unit: 'day' | 'week' | 'month' | 'year'): Option => ({
  value,
  title: () => span(numbers({ style: 'unit', unit, unitDisplay: 'long' }), from, to),
})
/** In US dollars, which it names. */
export function dollars(value: string, from: number, to: number): Option {
  const isLarge = [from, to].some(amount => amount >= 100_000 && amount < Infinity)
  const style = { style: 'currency', currency: 'USD', currencyDisplay: 'code', maximumFractionDigits: 0, notation: isLarge ? 'compact' : 'standard' } as const
  return { value, title: () => span(numbers(style), from, to) }
}
export const years = (value: string, from: number, to: number): Option => ({ value, title: () => span(numbers({}), from, to) })

const nameIn = (type: 'region' | 'language', code: string) => new Intl.DisplayNames([translator.locale], { type }).of(code) ?? code
export const country = (value: string, code: string): Option => ({ value, title: () => nameIn('region', code) })
export const language = (value: string, code: string): Option => ({ value, title: () => nameIn('language', code) })

const isEmpty = (answer: Answer | undefined) => answer === undefined || answer === '' || (Array.isArray(answer) && !answer.length)

/** What is wrong with an answer; nothing when it may go. */
export function validateAnswer({ name, type, required }: Question, answers: Answers) {
  const answer = answers[name]
  if (isEmpty(answer) || (type === 'tel' && !String(answer).split(',')[1])) return required && t('survey.answerNeeded')
  if (type === 'email') return !isEmail(String(answer).trim()) && t('survey.contact.validationEmail')
  return type === 'tel' && ((String(answer).split(',')[1]!.length < 8 && t('survey.contact.validationPhone')) || validateCallingCode(String(answer)))
}

/** An answer in the words of its question; empty where there is none. */
export function formatFieldValue({ type, options: known = [], unit }: Question, answer: Answer | undefined) {
  if (isEmpty(answer)) return ''
  const wordOf = (value: string) => {
    const option = known.find(one => one.value === value)
    return option ? getOptionTitle(option) : value
  }
  if (type === 'multi') return new Intl.ListFormat(translator.locale, { type: 'unit' }).format((answer as string[]).map(wordOf))
  if (type === 'single') return wordOf(String(answer))
  if (type === 'country') return nameIn('region', String(answer))
  if (type === 'range') return `${numbers({}).format(Number(answer))} ${unit ?? ''}`.trim()
  if (type === 'tel') return /,./.test(String(answer)) ? `+${String(answer).replace(',', ' ')}` : ''
  return String(answer)
}

/** One role's questions, section by section. */
export interface RoleConfiguration {
  basicInfo: readonly Question[]
  categories: readonly Category[]
  infoStep: { title: TextKey; content: TextKey }
  transactionCapability: readonly Question[]
  leadCapture: readonly Question[]
}

export const getQuestionnaireSteps = ({ basicInfo, categories, infoStep, transactionCapability, leadCapture }: RoleConfiguration): QuestionnaireStep[] => [
  { id: 'basic_info', component: 'basic-info', title: t('survey.steps.basic'), fields: basicInfo },
  { id: 'product_category', component: 'product-category', title: t('survey.steps.categories'), categories },
  { id: 'info', component: 'info', title: t(infoStep.title), description: t(infoStep.content) },
  { id: 'transaction_capability', component: 'transaction-capability', title: t('survey.steps.capability'), fields: transactionCapability },
  { id: 'lead_capture', component: 'basic-info', title: t('survey.steps.contact'), fields: leadCapture },
  { id: 'review', component: 'lead-capture', title: t('survey.steps.review') },
]

/** The answers again, by the step that asked for them. */
export const groupAnswersByStep = (steps: readonly QuestionnaireStep[], answers: Answers): Record<string, Answers> =>
  Object.fromEntries(steps.flatMap(({ id, fields }) => (fields ? [[id, Object.fromEntries(fields.map(({ name }) => [name, answers[name]]))]] : [])))
