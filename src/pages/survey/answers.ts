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

const nothing = (): Choice => ({ chosen: [], other: '' })

export const freshForm = (): SurveyForm => ({
  identity: nothing(),
  tourist_interest: nothing(),
  student_focus: nothing(),
  trader_focus: nothing(),
  consumer_focus: nothing(),
  match_focus: nothing(),
  supplier_business: nothing(),
  community_focus: nothing(),
  supplier_overseas_focus: nothing(),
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
const entries = (fields: object) =>
  Object.entries(fields).flatMap(([name, value]: [string, string | string[]]) => {
    const entry = Array.isArray(value) ? value.join() : value.trim()
    return entry ? [`${name}:${entry}`] : []
  })

/** Returns the answer of a step as it is stored. */
export function answerOf({ key, type }: Step, form: SurveyForm): string | string[] {
  if (key === 'open') return form.open
  if (key === 'basicInfo' || key === 'travelDetail') return entries(form[key])
  if (key === 'contact_info') {
    const { phone, whatsapp, ...rest } = form.contact_info
    const given = entries({ phone: numberOf(phone) && phone, email: rest.email, whatsapp: numberOf(whatsapp) && whatsapp, wechat: rest.wechat })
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
function fieldsOf(stored: unknown): Record<string, unknown> {
  if (!Array.isArray(stored)) return typeof stored === 'object' && stored ? { ...stored } : {}
  return Object.fromEntries(
    list(text)(stored).flatMap(entry => {
      const colon = entry.indexOf(':')
      return colon > 0 ? [[entry.slice(0, colon), entry.slice(colon + 1)]] : []
    }),
  )
}

const among = (known: readonly string[], value: unknown) => known.find(option => option === value) ?? ''
const allAmong = (known: readonly string[], value: unknown) => (typeof value === 'string' ? value.split(',') : list(text)(value)).filter(option => known.includes(option))

function phoneOf(value: unknown) {
  const [number = '', code] = (text(value) ?? '').split(',').reverse()
  return number && `${code || '86'},${number}`
}

/** Converts a stored answer to form values. Removed options cannot be deselected, so they are kept only if no other option remains. */
export function inputOf({ key, options }: Step, stored: unknown): Partial<SurveyForm> {
  const known = options.map(({ value }) => value)
  if (key === 'open') return { open: list(text)([stored].flat()).join('\n') }
  if (key === 'basicInfo') {
    const { fromCountry, livingCountry, ageRange, channels } = fieldsOf(stored)
    return { basicInfo: { fromCountry: text(fromCountry) ?? '', livingCountry: text(livingCountry) ?? '', ageRange: among(AGES, ageRange), channels: allAmong(known, channels) } }
  }
  if (key === 'contact_info') {
    const { phone, email, whatsapp, wechat, skipped } = fieldsOf(stored)
    return { contact_info: { phone: phoneOf(phone), email: text(email) ?? '', whatsapp: phoneOf(whatsapp), wechat: text(wechat) ?? '', skipped: skipped === 'true' } }
  }
  if (key === 'travelDetail') {
    const { city, budget, companion, activities, activityOther, priority } = fieldsOf(stored)
    return {
      travelDetail: {
        city: text(city) ?? '',
        budget: among(TRAVEL.budget, budget),
        companion: among(TRAVEL.companion, companion),
        activities: allAmong(TRAVEL.activities, activities),
        activityOther: text(activityOther) ?? '',
        priority: among(TRAVEL.priority, priority),
      },
    }
  }
  const values = list(filled)([stored].flat())
  const offered = values.filter(value => known.includes(value))
  const chosen = offered.length ? offered : values
  const written = values.slice(values.indexOf('other') + 1).find(value => !known.includes(value))
  return { [key]: { chosen, other: (chosen.includes('other') && written) || '' } }
}
