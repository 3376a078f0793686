import { filled, list, text } from '@/utils/server/read'
import type { Step, StepKey } from './steps'

/** The selected options, and the text entered for "other". */
interface Choice {
  chosen: string[]
  other: string
}
export interface Basics {
  /** Country codes. */
  fromCountry: string
  livingCountry: string
  ageRange: string
  channels: string[]
}
export interface Contact {
  /** Calling code and number, as in "60,123456789". */
  phone: string
  email: string
  whatsapp: string
  wechat: string
  /** Whether the user skipped this step; ignored once anything is entered. */
  skipped: boolean
}
export interface Travel {
  city: string
  budget: string
  companion: string
  activities: string[]
  activityOther: string
  priority: string
}

type ChoiceKey = Exclude<StepKey, 'travelDetail' | 'contact_info' | 'basicInfo' | 'open'>
/** Form values by step. */
export type SurveyForm = Record<ChoiceKey, Choice> & { travelDetail: Travel; contact_info: Contact; basicInfo: Basics; open: string }

const createEmptyChoice = (): Choice => ({ chosen: [], other: '' })

export const freshForm = (): SurveyForm => ({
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

export const TRAVEL = {
  budget: ['budget', 'comfort', 'luxury'],
  companion: ['solo', 'couple', 'family', 'friends', 'business'],
  activities: ['landmark', 'historic', 'museum', 'mosque', 'street'],
  priority: ['halal_food', 'prayer', 'cultural', 'language', 'comfort', 'cost_effective'],
} as const
export const AGES = ['<18', '18-24', '25-34', '35-44', '45-54', '55+']

export const numberOf = (phone: string) => phone.split(',')[1]?.trim() ?? ''

/** Returns the non-empty fields as "name:value". */
const formatEntries = (fields: object) =>
  Object.entries(fields).flatMap(([name, value]: [string, string | string[]]) => {
    const entry = Array.isArray(value) ? value.join() : value.trim()
    return entry ? [`${name}:${entry}`] : []
  })

/** Returns the answer of a step as it is stored. */
export function answerOf({ key, type }: Step, form: SurveyForm): string | string[] {
  if (key === 'open') return form.open
  if (key === 'basicInfo' || key === 'travelDetail') return formatEntries(form[key])
  if (key === 'contact_info') {
    const { phone, whatsapp, ...rest } = form.contact_info
    const given = formatEntries({ phone: numberOf(phone) && phone, email: rest.email, whatsapp: numberOf(whatsapp) && whatsapp, wechat: rest.wechat })
    return given.length ? given : ['skipped:true']
  }
  const { chosen } = form[key]
  return type === 'single' ? (chosen[0] ?? '') : chosen
}

/** Returns the answer as it is sent: always a list, with the text for "other" at the end. */
export function sentAnswer(step: Step, form: SurveyForm) {
  const answer = [answerOf(step, form)].flat()
  const input = form[step.key]
  const other = typeof input === 'object' && 'other' in input ? input.other.trim() : ''
  return other && answer.includes('other') ? [...answer, other] : answer
}

/** Reads "name:value" entries, or the object stored by older versions. */
function parseFields(stored: unknown): Record<string, unknown> {
  if (!Array.isArray(stored)) return typeof stored === 'object' && stored ? { ...stored } : {}
  return Object.fromEntries(
    list(text)(stored).flatMap(entry => {
      const colon = entry.indexOf(':')
      return colon > 0 ? [[entry.slice(0, colon), entry.slice(colon + 1)]] : []
    }),
  )
}

const findOption = (allowed: readonly string[], value: unknown) => allowed.find(option => option === value) ?? ''
const filterOptions = (allowed: readonly string[], value: unknown) => (typeof value === 'string' ? value.split(',') : list(text)(value)).filter(option => allowed.includes(option))

function parsePhone(value: unknown) {
  const [number = '', code] = (text(value) ?? '').split(',').reverse()
  return number && `${code || '86'},${number}`
}

/** Converts a stored answer to form values. Removed options cannot be deselected, so they are kept only if no other option remains. */
export function inputOf({ key, options }: Step, stored: unknown): Partial<SurveyForm> {
  const allowed = options.map(({ value }) => value)
  if (key === 'open') return { open: list(text)([stored].flat()).join('\n') }
  if (key === 'basicInfo') {
    const { fromCountry, livingCountry, ageRange, channels } = parseFields(stored)
    return {
      basicInfo: {
        fromCountry: text(fromCountry) ?? '',
        livingCountry: text(livingCountry) ?? '',
        ageRange: findOption(AGES, ageRange),
        channels: filterOptions(allowed, channels),
      },
    }
  }
  if (key === 'contact_info') {
    const { phone, email, whatsapp, wechat, skipped } = parseFields(stored)
    return { contact_info: { phone: parsePhone(phone), email: text(email) ?? '', whatsapp: parsePhone(whatsapp), wechat: text(wechat) ?? '', skipped: skipped === 'true' } }
  }
  if (key === 'travelDetail') {
    const { city, budget, companion, activities, activityOther, priority } = parseFields(stored)
    return {
      travelDetail: {
        city: text(city) ?? '',
        budget: findOption(TRAVEL.budget, budget),
        companion: findOption(TRAVEL.companion, companion),
        activities: filterOptions(TRAVEL.activities, activities),
        activityOther: text(activityOther) ?? '',
        priority: findOption(TRAVEL.priority, priority),
      },
    }
  }
  const values = list(filled)([stored].flat())
  const offered = values.filter(value => allowed.includes(value))
  const chosen = offered.length ? offered : values
  const otherText = values.slice(values.indexOf('other') + 1).find(value => !allowed.includes(value))
  return { [key]: { chosen, other: (chosen.includes('other') && otherText) || '' } }
}
