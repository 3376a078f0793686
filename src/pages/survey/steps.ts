import type { TextKey } from '@/locale/english'
import { t, translator } from '@/locale/translator'

/** Converts a value to its text key: "halal_snacks" to "halalSnacks". */
export const camel = (value: string) => value.replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase())

export interface Option {
  value: string
  title: string
  /** Not offered in the current language: shown only if the user selected it in another one. */
  isForeign?: boolean
}

interface Condition {
  key: StepKey
  includes: readonly string[]
}

interface Definition {
  /** Key of the answer; three steps share the same one. */
  key: string
  type: 'single' | 'multi' | 'text' | 'basic' | 'contact' | 'travelDetail'
  /** Group of the text keys: `survey.GROUP.title`, `survey.GROUP.OPTION`. */
  group: string
  options?: readonly string[]
  required?: boolean
  dependsOn?: { key: string; includes: readonly string[] }
}

const CONSUMER = {
  key: 'consumer_focus',
  type: 'multi',
  group: 'consumerFocus',
  required: true,
  options: [
    'halal_meat_poultry',
    'halal_processed_meat',
    'halal_certified_food',
    'halal_snacks_sweets',
    'halal_seasonings',
    'halal_beverages',
    'dates_dried_fruits',
    'prayer_essentials',
    'ramadan_eid_goods',
    'islamic_home_decor',
    'muslim_apparel',
    'modest_activewear',
    'halal_personal_care',
    'halal_cleaning_products',
    'islamic_educational',
    'halal_travel_kits',
    'other',
  ],
} as const

const TOURS = ['full_customization', 'premium_small_group', 'budget_group_tour', 'professional_guiding', 'car_with_guide'] as const

/** Product categories for export. */
const SUPPLIES = [
  'halal_snacks',
  'beverages',
  'ready_to_eat',
  'seasonings',
  'muslim_fashion',
  'prayer_essentials',
  'personal_care',
  'home_decor',
  'islamic_electronics',
  'ingredients',
  'halal_restaurant',
  'tour_service_provider',
] as const

const CHANNELS = [
  'google',
  'bing',
  'tiktok',
  'x',
  'facebook',
  'instagram',
  'threads',
  'snapchat',
  'telegram',
  'chatgpt',
  'gemini',
  'gongzhonghao',
  'wechat',
  'rednote',
  'friend_share',
  'social_media',
  'other',
] as const
const CHINESE_CHANNELS = ['rednote', 'wechat', 'gongzhonghao', 'deepseek', 'doubao', 'friend_share', 'social_media', 'other'] as const

const DEFINITIONS = [
  { key: 'identity', type: 'single', group: 'identity', required: true, options: ['trader', 'consumer', 'tourist', 'student', 'supplier', 'other'] },
  {
    key: 'tourist_interest',
    type: 'multi',
    group: 'touristInterest',
    required: true,
    options: ['food', 'visit', 'shop', 'ai_plan', ...TOURS, 'social', 'other'],
    dependsOn: { key: 'identity', includes: ['tourist'] },
  },
  {
    key: 'student_focus',
    type: 'multi',
    group: 'studentFocus',
    required: true,
    options: ['food', 'shop', 'student_travel', 'language_exchange', 'remittance_service', 'entrepreneurship', 'other'],
    dependsOn: { key: 'identity', includes: ['student'] },
  },
  {
    key: 'trader_focus',
    type: 'multi',
    group: 'traderFocus',
    required: true,
    options: [
      'halal_snacks',
      'beverages',
      'ready_to_eat',
      'seasonings',
      'halal_meat_poultry',
      'halal_processed_meat',
      'muslim_fashion',
      'prayer_essentials',
      'personal_care',
      'home_decor',
      'islamic_books_gifts',
      'islamic_electronics',
      'ingredients',
      'other',
    ],
    dependsOn: { key: 'identity', includes: ['trader'] },
  },
  { ...CONSUMER, dependsOn: { key: 'identity', includes: ['consumer'] } },
  { ...CONSUMER, dependsOn: { key: 'student_focus', includes: ['shop'] } },
  { ...CONSUMER, dependsOn: { key: 'tourist_interest', includes: ['shop'] } },
  { key: 'travelDetail', type: 'travelDetail', group: 'travelDetail', required: true, dependsOn: { key: 'tourist_interest', includes: TOURS } },
  // these two identities are no longer offered, but earlier answers may contain them
  {
    key: 'match_focus',
    type: 'multi',
    group: 'matchFocus',
    options: [
      'faith_expectation',
      'culture_value',
      'relationship_intent',
      'hobby_lifestyle',
      'family_future_plan',
      'language_communication',
      'location_convenience',
      'safety_privacy',
      'other',
    ],
    dependsOn: { key: 'identity', includes: ['match'] },
  },
  {
    key: 'supplier_business',
    type: 'multi',
    group: 'supplierBusiness',
    options: [...SUPPLIES, 'halal_friendly_accommodation', 'other'],
    dependsOn: { key: 'identity', includes: ['supplier'] },
  },
  {
    key: 'community_focus',
    type: 'multi',
    group: 'communityFocus',
    options: [
      'participation_format',
      'interest_theme',
      'language_communication',
      'cross_cultural_challenges',
      'social_goal',
      'participation_frequency',
      'safety_privacy',
      'information_resources',
      'other',
    ],
    dependsOn: { key: 'identity', includes: ['community'] },
  },
  {
    key: 'supplier_overseas_focus',
    type: 'multi',
    group: 'supplierOverseasFocus',
    options: [
      'certified_exporter',
      'certification_planned',
      'non_halal_markets',
      'oem_odm_open',
      'distributor_seeking',
      'pilot_order_ready',
      'market_guidance_needed',
      'dedicated_budget_allocated',
    ],
    dependsOn: { key: 'supplier_business', includes: SUPPLIES },
  },
  { key: 'contact_info', type: 'contact', group: 'contact', dependsOn: { key: 'identity', includes: ['trader', 'supplier'] } },
  { key: 'basicInfo', type: 'basic', group: 'basicInfo', required: true },
  { key: 'open', type: 'text', group: 'open' },
] as const satisfies Definition[]

export type StepKey = (typeof DEFINITIONS)[number]['key']

/** A survey question in the current language. */
export interface Step {
  key: StepKey
  type: Definition['type']
  title: string
  options: Option[]
  required: boolean
  dependsOn?: Condition
}

/** Maximum number of selected options in required questions. */
export const MOST = 5

export const isChinese = () => translator.locale.startsWith('zh')

const translateOption = (group: string, value: string) => t(`survey.${group}.${camel(value)}` as TextKey)

export const buildSteps = (): Step[] =>
  DEFINITIONS.map((definition: Definition) => {
    const { key, type, group, required = false, dependsOn } = definition
    const offered: readonly string[] = type === 'basic' ? (isChinese() ? CHINESE_CHANNELS : CHANNELS) : (definition.options ?? [])
    const values = type === 'basic' ? new Set([...offered, ...CHANNELS, ...CHINESE_CHANNELS]) : offered
    return {
      key: key as StepKey,
      type,
      title: translateOption(group, 'title'),
      options: Array.from(values, value => ({ value, title: translateOption(group, value), isForeign: !offered.includes(value) })),
      required,
      dependsOn: dependsOn as Condition | undefined,
    }
  })

/** Stored answers by step, in the format of the request or of the loaded draft. */
export type Answers = Partial<Record<StepKey, unknown>>

/** Also considers the answers of hidden steps. */
export const isShown = ({ dependsOn }: Step, answers: Answers) => !dependsOn || [answers[dependsOn.key]].flat().some(value => dependsOn.includes.includes(value as string))

/** Returns the index of the first unanswered step. */
export const resumeAt = (steps: Step[], answers: Answers) =>
  Math.max(
    0,
    steps.findIndex(step => !(step.key in answers) && isShown(step, answers)),
  )
