import { validatePhone } from '@/components/form/phone'
import { toFormatLocale } from '@/locale/language'
import type { TextKey } from '@/locale/english'
import { t, translator } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'

/** An option of a question with the type 'single' or 'multi'. */
export interface QuestionOption {
  value: string
  /** Returns the text to show, instead of the translation of `value`. */
  title?: () => string
  /** The amount that the option stands for, shown below it, such as "1–10 t" for "Medium". */
  range?: string
}

export interface Question {
  /** The key of the answer in `Answers`, and of the translated question. */
  name: string
  type: 'text' | 'tel' | 'email' | 'url' | 'country' | 'date' | 'single' | 'multi' | 'range' | 'textarea'
  required?: boolean
  options?: readonly QuestionOption[]
  maxlength?: number
  /** `min`, `max`, `step` and `unit` are for questions of the type 'range', which ask for a number. */
  min?: number
  max?: number
  step?: number
  unit?: string
}

/** A product category that can be selected: its id and the ids of its subcategories. */
export interface SurveyCategory {
  id: string
  subCategories: readonly string[]
}

export interface QuestionnaireStep {
  id: string
  title: string
  description?: string
  /** What the step shows. 'basic-info' stands for any questions, 'lead-capture' for the summary at the end. */
  component: 'basic-info' | 'product-category' | 'info' | 'transaction-capability' | 'lead-capture'
  fields?: readonly Question[]
  categories?: readonly SurveyCategory[]
  maxSelections?: number
}

/** A selected category with its selected subcategories. */
export interface ChosenCategory {
  id: string
  name: string
  subCategories: { id: string; name: string }[]
}

export type Answer = string | number | string[] | ChosenCategory[] | Record<string, string>
/** All answers by the name of their question. */
export type Answers = Record<string, Answer | undefined>

/** The key of the selected product categories in `Answers`. */
export const CATEGORIES_KEY = 'categories'

const toCamelCase = (name: string) => name.replace(/[_-](\w)/g, (_, letter: string) => letter.toUpperCase())

/** Returns the translated text for the value of an option, or for the id of a category. */
export const translateSurveyValue = (value: string) => t(`survey.words.${toCamelCase(value)}` as TextKey)
export const getQuestionLabel = ({ name }: Question) => t(`survey.fields.${toCamelCase(name)}` as TextKey)
export const getOptionTitle = ({ value, title }: QuestionOption) => title?.() ?? translateSurveyValue(value)

/** Creates the options of a question from their values, separated by spaces. */
export const createOptions = (values: string): QuestionOption[] => values.split(' ').map(value => ({ value }))

const createNumberFormat = (style: Intl.NumberFormatOptions) =>
  new Intl.NumberFormat(toFormatLocale(translator.locale), style)
/** Formats a range, such as "2–4 weeks", ">3 months" or "<1 year". */
function formatRange(format: Intl.NumberFormat, from: number, to: number) {
  if (!from) return `<${format.format(to)}`
  if (to === Infinity) return `>${format.format(from)}`
  return from === to ? format.format(from) : format.formatRange(from, to)
}
/** Creates an option for a period of time, such as "2–4 weeks". */
export const createDurationOption = (
  value: string,
  from: number,
  to: number,
  unit: 'day' | 'week' | 'month' | 'year',
): QuestionOption => ({
  value,
  title: () => formatRange(createNumberFormat({ style: 'unit', unit, unitDisplay: 'long' }), from, to),
})
/** Creates an option for an amount in US dollars, such as "USD 1,000–5,000". */
export function createDollarOption(value: string, from: number, to: number): QuestionOption {
  const isLarge = [from, to].some(amount => amount >= 100_000 && amount < Infinity)
  const style = {
    style: 'currency',
    currency: 'USD',
    currencyDisplay: 'code',
    maximumFractionDigits: 0,
    notation: isLarge ? 'compact' : 'standard',
  } as const
  return { value, title: () => formatRange(createNumberFormat(style), from, to) }
}
/** Creates an option for a range of numbers, such as "3–5", for questions that ask for years. */
export const createYearsOption = (value: string, from: number, to: number): QuestionOption => ({
  value,
  title: () => formatRange(createNumberFormat({}), from, to),
})

const getDisplayName = (type: 'region' | 'language', code: string) =>
  new Intl.DisplayNames([translator.locale], { type }).of(code) ?? code
/** Creates an option for a country, whose translated name is shown. */
export const createCountryOption = (value: string, code: string): QuestionOption => ({
  value,
  title: () => getDisplayName('region', code),
})
/** Creates an option for a language, whose translated name is shown. */
export const createLanguageOption = (value: string, code: string): QuestionOption => ({
  value,
  title: () => getDisplayName('language', code),
})

const isEmpty = (answer: Answer | undefined) =>
  answer === undefined || answer === '' || (Array.isArray(answer) && !answer.length)

/** Returns the error message for an answer, or a falsy value if it is valid. */
export function validateAnswer({ name, type, required }: Question, answers: Answers) {
  const answer = answers[name]
  if (isEmpty(answer) || (type === 'tel' && !String(answer).split(',')[1])) return required && t('survey.answerNeeded')
  if (type === 'email') return !isEmail(String(answer).trim()) && t('survey.contact.validationEmail')
  return type === 'tel' && validatePhone(String(answer))
}

/** Formats the answer to a question for display; returns an empty string if there is none. */
export function formatFieldValue({ type, options: known = [], unit }: Question, answer: Answer | undefined) {
  if (isEmpty(answer)) return ''
  const getValueTitle = (value: string) => {
    const option = known.find(item => item.value === value)
    return option ? getOptionTitle(option) : value
  }
  if (type === 'multi')
    return new Intl.ListFormat(translator.locale, { type: 'unit' }).format((answer as string[]).map(getValueTitle))
  if (type === 'single') return getValueTitle(String(answer))
  if (type === 'country') return getDisplayName('region', String(answer))
  if (type === 'range') return `${createNumberFormat({}).format(Number(answer))} ${unit ?? ''}`.trim()
  if (type === 'tel') return /,./.test(String(answer)) ? `+${String(answer).replace(',', ' ')}` : ''
  return String(answer)
}

/** The questions and categories of the questionnaire for one role, such as suppliers. */
export interface RoleConfiguration {
  basicInfo: readonly Question[]
  categories: readonly SurveyCategory[]
  infoStep: { title: TextKey; content: TextKey }
  transactionCapability: readonly Question[]
  /** The questions about contact details. */
  leadCapture: readonly Question[]
}

/** Returns the steps of the questionnaire for a role. */
export const getQuestionnaireSteps = ({
  basicInfo,
  categories,
  infoStep,
  transactionCapability,
  leadCapture,
}: RoleConfiguration): QuestionnaireStep[] => [
  { id: 'basic_info', component: 'basic-info', title: t('survey.steps.basic'), fields: basicInfo },
  { id: 'product_category', component: 'product-category', title: t('survey.steps.categories'), categories },
  { id: 'info', component: 'info', title: t(infoStep.title), description: t(infoStep.content) },
  {
    id: 'transaction_capability',
    component: 'transaction-capability',
    title: t('survey.steps.capability'),
    fields: transactionCapability,
  },
  { id: 'lead_capture', component: 'basic-info', title: t('survey.steps.contact'), fields: leadCapture },
  { id: 'review', component: 'lead-capture', title: t('survey.steps.review') },
]

/**
 * Groups the answers by step id. The selected categories are left out, because they are not the answer to a `Question`.
 */
export const groupAnswersByStep = (steps: readonly QuestionnaireStep[], answers: Answers): Record<string, Answers> =>
  Object.fromEntries(
    steps.flatMap(({ id, fields }) =>
      fields ? [[id, Object.fromEntries(fields.map(({ name }) => [name, answers[name]]))]] : [],
    ),
  )
