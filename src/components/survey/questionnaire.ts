import { validateCallingCode } from '@/components/form/phone'
import { toDateLocale } from '@/locale/language'
import type { TextKey } from '@/locale/english'
import { t, translator } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'

export interface Option {
  value: string
  /** Replaces the translation of `value`. */
  title?: () => string
  /** The range that the title stands for, shown next to it. */
  range?: string
}

export interface Question {
  /** Key of the answer. */
  name: string
  type: 'text' | 'tel' | 'email' | 'url' | 'country' | 'date' | 'single' | 'multi' | 'range' | 'textarea'
  required?: boolean
  options?: readonly Option[]
  maxlength?: number
  /** `min`, `max`, `step` and `unit` are for numbers. */
  min?: number
  max?: number
  step?: number
  unit?: string
}

/** The ids of a category and its subcategories. */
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
  maxSelections?: number
}

/** A selected category with its selected subcategories. */
export interface ChosenCategory {
  id: string
  name: string
  subCategories: { id: string; name: string }[]
}

export type Answer = string | number | string[] | ChosenCategory[] | Record<string, string>
export type Answers = Record<string, Answer | undefined>

/** Key of the selected categories in the answers. */
export const CATEGORIES = 'categories'

const toCamelCase = (name: string) => name.replace(/[_-](\w)/g, (_, letter: string) => letter.toUpperCase())

/** Translates the value of an option or category. */
export const translateValue = (value: string) => t(`survey.words.${toCamelCase(value)}` as TextKey)
export const getQuestionLabel = ({ name }: Question) => t(`survey.fields.${toCamelCase(name)}` as TextKey)
export const getOptionTitle = ({ value, title }: Option) => title?.() ?? translateValue(value)

/** Creates options from values separated by spaces. */
export const options = (values: string): Option[] => values.split(' ').map(value => ({ value }))

const createNumberFormat = (style: Intl.NumberFormatOptions) => new Intl.NumberFormat(toDateLocale(translator.locale), style)
/** Formats a range, such as "2–4 weeks", ">3 months" or "<1 year". */
function formatSpan(format: Intl.NumberFormat, from: number, to: number) {
  if (!from) return `<${format.format(to)}`
  if (to === Infinity) return `>${format.format(from)}`
  return from === to ? format.format(from) : format.formatRange(from, to)
}
export const time = (value: string, from: number, to: number, unit: 'day' | 'week' | 'month' | 'year'): Option => ({
  value,
  title: () => formatSpan(createNumberFormat({ style: 'unit', unit, unitDisplay: 'long' }), from, to),
})
/** Creates an option for a range in US dollars. */
export function dollars(value: string, from: number, to: number): Option {
  const isLarge = [from, to].some(amount => amount >= 100_000 && amount < Infinity)
  const style = { style: 'currency', currency: 'USD', currencyDisplay: 'code', maximumFractionDigits: 0, notation: isLarge ? 'compact' : 'standard' } as const
  return { value, title: () => formatSpan(createNumberFormat(style), from, to) }
}
export const years = (value: string, from: number, to: number): Option => ({ value, title: () => formatSpan(createNumberFormat({}), from, to) })

const getDisplayName = (type: 'region' | 'language', code: string) => new Intl.DisplayNames([translator.locale], { type }).of(code) ?? code
export const country = (value: string, code: string): Option => ({ value, title: () => getDisplayName('region', code) })
export const language = (value: string, code: string): Option => ({ value, title: () => getDisplayName('language', code) })

const isEmpty = (answer: Answer | undefined) => answer === undefined || answer === '' || (Array.isArray(answer) && !answer.length)

/** Returns the error message for an answer, or a falsy value if it is valid. */
export function validateAnswer({ name, type, required }: Question, answers: Answers) {
  const answer = answers[name]
  if (isEmpty(answer) || (type === 'tel' && !String(answer).split(',')[1])) return required && t('survey.answerNeeded')
  if (type === 'email') return !isEmail(String(answer).trim()) && t('survey.contact.validationEmail')
  return type === 'tel' && ((String(answer).split(',')[1]!.length < 8 && t('survey.contact.validationPhone')) || validateCallingCode(String(answer)))
}

/** Formats an answer for display; returns an empty string if there is none. */
export function formatFieldValue({ type, options: known = [], unit }: Question, answer: Answer | undefined) {
  if (isEmpty(answer)) return ''
  const getValueTitle = (value: string) => {
    const option = known.find(item => item.value === value)
    return option ? getOptionTitle(option) : value
  }
  if (type === 'multi') return new Intl.ListFormat(translator.locale, { type: 'unit' }).format((answer as string[]).map(getValueTitle))
  if (type === 'single') return getValueTitle(String(answer))
  if (type === 'country') return getDisplayName('region', String(answer))
  if (type === 'range') return `${createNumberFormat({}).format(Number(answer))} ${unit ?? ''}`.trim()
  if (type === 'tel') return /,./.test(String(answer)) ? `+${String(answer).replace(',', ' ')}` : ''
  return String(answer)
}

/** The questions for one role. */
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

/** Groups the answers by step id. */
export const groupAnswersByStep = (steps: readonly QuestionnaireStep[], answers: Answers): Record<string, Answers> =>
  Object.fromEntries(steps.flatMap(({ id, fields }) => (fields ? [[id, Object.fromEntries(fields.map(({ name }) => [name, answers[name]]))]] : [])))
