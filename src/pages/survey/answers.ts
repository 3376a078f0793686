import { nonBlankText, list, text } from '@/utils/server/read'
import type { SurveyStep, SurveyStepKey } from './steps'

/** Form values of a step with options. */
interface ChoiceAnswer {
  /** The values of the selected options. */
  chosen: string[]
  /** The text entered for the option "other". */
  other: string
}

export interface BasicInfoAnswers {
  /** Code of the user's home country. */
  fromCountry: string
  /** Code of the country where the user lives. */
  livingCountry: string
  ageRange: string
  /** Where the user heard of the app. */
  channels: string[]
}

export interface ContactAnswers {
  /** Calling code and number, as in "60,123456789". */
  phone: string
  email: string
  whatsapp: string
  wechat: string
  /** Whether the user skipped this step; ignored once anything is entered. */
  skipped: boolean
}

export interface TravelAnswers {
  city: string
  budget: string
  companion: string
  activities: string[]
  /** Has no input field: only contained in some saved drafts. */
  activityOther: string
  priority: string
}

type ChoiceStepKey = Exclude<SurveyStepKey, 'travelDetail' | 'contact_info' | 'basicInfo' | 'open'>
/** Form values of all steps, by step key. */
export type SurveyForm = Record<ChoiceStepKey, ChoiceAnswer> & {
  travelDetail: TravelAnswers
  contact_info: ContactAnswers
  basicInfo: BasicInfoAnswers
  open: string
}

const createEmptyChoice = (): ChoiceAnswer => ({ chosen: [], other: '' })

export const getInitialValues = (): SurveyForm => ({
  identity: createEmptyChoice(),
  tourist_interest: createEmptyChoice(),
  student_focus: createEmptyChoice(),
  trader_focus: createEmptyChoice(),
  consumer_focus: createEmptyChoice(),
  match_focus: createEmptyChoice(),
  supplier_business: createEmptyChoice(),
  community_focus: createEmptyChoice(),
  supplier_overseas_focus: createEmptyChoice(),
  travelDetail: { city: '', budget: '', companion: '', activities: [], activityOther: '', priority: '' },
  contact_info: { phone: '', email: '', whatsapp: '', wechat: '', skipped: false },
  basicInfo: { fromCountry: '', livingCountry: '', ageRange: '', channels: [] },
  open: '',
})

export const TRAVEL_OPTIONS = {
  budget: ['budget', 'comfort', 'luxury'],
  companion: ['solo', 'couple', 'family', 'friends', 'business'],
  activities: ['landmark', 'historic', 'museum', 'mosque', 'street'],
  priority: ['halal_food', 'prayer', 'cultural', 'language', 'comfort', 'cost_effective'],
} as const
export const AGE_RANGES = ['<18', '18-24', '25-34', '35-44', '45-54', '55+']

/** Returns a phone number without its calling code: "123456789" for "60,123456789". */
export const getNationalNumber = (phone: string) => phone.split(',')[1]?.trim() ?? ''

/** Converts fields to texts such as "city:Xi’an", without the empty ones. */
const formatFields = (fields: object) =>
  Object.entries(fields).flatMap(([name, value]: [string, string | string[]]) => {
    const formatted = Array.isArray(value) ? value.join() : value.trim()
    return formatted ? [`${name}:${formatted}`] : []
  })

/**
 * Converts the form values of a step to its answer. Leaves out the text entered for "other": it could equal an option
 * that makes another step visible.
 */
export function toAnswer({ key, type }: SurveyStep, form: SurveyForm): string | string[] {
  if (key === 'open') return form.open
  if (key === 'basicInfo' || key === 'travelDetail') return formatFields(form[key])
  if (key === 'contact_info') {
    const { phone, email, whatsapp, wechat } = form.contact_info
    const contactFields = formatFields({
      phone: getNationalNumber(phone) && phone,
      email,
      whatsapp: getNationalNumber(whatsapp) && whatsapp,
      wechat,
    })
    return contactFields.length ? contactFields : ['skipped:true']
  }
  const { chosen } = form[key]
  return type === 'single' ? (chosen[0] ?? '') : chosen
}

/**
 * Converts the form values of a step to its answer in the request: always a list, with the text for "other" at the end.
 */
export function toRequestAnswer(step: SurveyStep, form: SurveyForm) {
  const answer = [toAnswer(step, form)].flat()
  const values = form[step.key]
  const otherText = typeof values === 'object' && 'other' in values ? values.other.trim() : ''
  return otherText && answer.includes('other') ? [...answer, otherText] : answer
}

/**
 * Converts texts such as "city:Xi’an" back to fields. Drafts from older versions contain an object instead, which is
 * returned as it is.
 */
function parseFields(answer: unknown): Record<string, unknown> {
  if (!Array.isArray(answer)) return typeof answer === 'object' && answer ? { ...answer } : {}
  return Object.fromEntries(
    list(text)(answer).flatMap(field => {
      const colon = field.indexOf(':')
      return colon > 0 ? [[field.slice(0, colon), field.slice(colon + 1)]] : []
    }),
  )
}

const findOption = (allowed: readonly string[], value: unknown) => allowed.find(option => option === value) ?? ''
const filterOptions = (allowed: readonly string[], value: unknown) =>
  (typeof value === 'string' ? value.split(',') : list(text)(value)).filter(option => allowed.includes(option))

/** Returns "code,number", with China's calling code if there is none, or an empty string without a number. */
function normalizePhone(value: unknown) {
  const [number = '', code] = (text(value) ?? '').split(',').reverse()
  return number && `${code || '86'},${number}`
}

/** Converts the answer in a saved draft to form values. */
export function toFormValues({ key, options }: SurveyStep, answer: unknown): Partial<SurveyForm> {
  const optionValues = options.map(({ value }) => value)
  if (key === 'open') return { open: list(text)([answer].flat()).join('\n') }
  if (key === 'basicInfo') {
    const { fromCountry, livingCountry, ageRange, channels } = parseFields(answer)
    return {
      basicInfo: {
        fromCountry: text(fromCountry) ?? '',
        livingCountry: text(livingCountry) ?? '',
        ageRange: findOption(AGE_RANGES, ageRange),
        channels: filterOptions(optionValues, channels),
      },
    }
  }
  if (key === 'contact_info') {
    const { phone, email, whatsapp, wechat, skipped } = parseFields(answer)
    return {
      contact_info: {
        phone: normalizePhone(phone),
        email: text(email) ?? '',
        whatsapp: normalizePhone(whatsapp),
        wechat: text(wechat) ?? '',
        skipped: skipped === 'true',
      },
    }
  }
  if (key === 'travelDetail') {
    const { city, budget, companion, activities, activityOther, priority } = parseFields(answer)
    return {
      travelDetail: {
        city: text(city) ?? '',
        budget: findOption(TRAVEL_OPTIONS.budget, budget),
        companion: findOption(TRAVEL_OPTIONS.companion, companion),
        activities: filterOptions(TRAVEL_OPTIONS.activities, activities),
        activityOther: text(activityOther) ?? '',
        priority: findOption(TRAVEL_OPTIONS.priority, priority),
      },
    }
  }
  const values = list(nonBlankText)([answer].flat())
  const knownValues = values.filter(value => optionValues.includes(value))
  // options that the survey no longer has could not be deselected, so they are dropped, unless the answer contains no
  // others
  const chosen = knownValues.length ? knownValues : values
  const otherText = values.slice(values.indexOf('other') + 1).find(value => !optionValues.includes(value))
  return { [key]: { chosen, other: (chosen.includes('other') && otherText) || '' } }
}
