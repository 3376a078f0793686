import type { TextKey } from '@/locale/english'
import { t, translator } from '@/locale/translator'

/** Converts the value of an option to its text key: "halal_snacks" to "halalSnacks". */
export const toCamelCase = (value: string) => value.replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase())

export interface SurveyOption {
  value: string
  title: string
  /** Not offered in the current language. Still shown if the user has selected it in another language. */
  isUnavailable?: boolean
}

/** Shows a step only if the answer to the step `key` contains one of the values in `includes`. */
interface StepCondition {
  key: SurveyStepKey
  includes: readonly string[]
}

interface StepDefinition {
  /** Key of the answer. Three steps have the same key: they ask the same question under different conditions. */
  key: string
  type: 'single' | 'multi' | 'text' | 'basic' | 'contact' | 'travelDetail'
  /** Group of the texts: the title is `survey.GROUP.title`, that of an option `survey.GROUP.OPTION`. */
  group: string
  options?: readonly string[]
  required?: boolean
  dependsOn?: { key: string; includes: readonly string[] }
}

/** This question appears three times in the survey, each time with another condition. */
const CONSUMER_FOCUS = {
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

/** Options of the step `tourist_interest` that lead to the step `travelDetail`. */
const TOUR_OPTIONS = [
  'full_customization',
  'premium_small_group',
  'budget_group_tour',
  'professional_guiding',
  'car_with_guide',
] as const

/** Options of the step `supplier_business` that lead to the step `supplier_overseas_focus`. */
const EXPORT_CATEGORIES = [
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

/** Where users may have heard of the app. */
const SOURCE_CHANNELS = [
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
const CHINESE_SOURCE_CHANNELS = [
  'rednote',
  'wechat',
  'gongzhonghao',
  'deepseek',
  'doubao',
  'friend_share',
  'social_media',
  'other',
] as const

const STEP_DEFINITIONS = [
  {
    key: 'identity',
    type: 'single',
    group: 'identity',
    required: true,
    options: ['trader', 'consumer', 'tourist', 'student', 'supplier', 'other'],
  },
  {
    key: 'tourist_interest',
    type: 'multi',
    group: 'touristInterest',
    required: true,
    options: ['food', 'visit', 'shop', 'ai_plan', ...TOUR_OPTIONS, 'social', 'other'],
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
  { ...CONSUMER_FOCUS, dependsOn: { key: 'identity', includes: ['consumer'] } },
  { ...CONSUMER_FOCUS, dependsOn: { key: 'student_focus', includes: ['shop'] } },
  { ...CONSUMER_FOCUS, dependsOn: { key: 'tourist_interest', includes: ['shop'] } },
  {
    key: 'travelDetail',
    type: 'travelDetail',
    group: 'travelDetail',
    required: true,
    dependsOn: { key: 'tourist_interest', includes: TOUR_OPTIONS },
  },
  // the identities "match" and "community" are no longer offered, but the answers of older versions may contain them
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
    options: [...EXPORT_CATEGORIES, 'halal_friendly_accommodation', 'other'],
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
    dependsOn: { key: 'supplier_business', includes: EXPORT_CATEGORIES },
  },
  {
    key: 'contact_info',
    type: 'contact',
    group: 'contact',
    dependsOn: { key: 'identity', includes: ['trader', 'supplier'] },
  },
  { key: 'basicInfo', type: 'basic', group: 'basicInfo', required: true },
  { key: 'open', type: 'text', group: 'open' },
] as const satisfies StepDefinition[]

export type SurveyStepKey = (typeof STEP_DEFINITIONS)[number]['key']

/** A survey question in the current language. */
export interface SurveyStep {
  key: SurveyStepKey
  type: StepDefinition['type']
  title: string
  options: SurveyOption[]
  required: boolean
  dependsOn?: StepCondition
}

/**
 * Maximum number of options that users may select in a question. Optional questions and the channels of `basicInfo`
 * have no limit.
 */
export const MAX_SELECTED_OPTIONS = 5

/** Whether the app's language is Chinese. */
export const isChinese = () => translator.locale.startsWith('zh')

const translateStepText = (group: string, value: string) => t(`survey.${group}.${toCamelCase(value)}` as TextKey)

/** Returns all questions in the current language, also those that are hidden from this user. */
export const buildSteps = (): SurveyStep[] =>
  STEP_DEFINITIONS.map((definition: StepDefinition) => {
    const { key, type, group, required = false, dependsOn } = definition
    const offeredValues: readonly string[] =
      type === 'basic' ? (isChinese() ? CHINESE_SOURCE_CHANNELS : SOURCE_CHANNELS) : (definition.options ?? [])
    const values =
      type === 'basic' ? new Set([...offeredValues, ...SOURCE_CHANNELS, ...CHINESE_SOURCE_CHANNELS]) : offeredValues
    return {
      key: key as SurveyStepKey,
      type,
      title: translateStepText(group, 'title'),
      options: Array.from(values, value => ({
        value,
        title: translateStepText(group, value),
        isUnavailable: !offeredValues.includes(value),
      })),
      required,
      dependsOn: dependsOn as StepCondition | undefined,
    }
  })

/** Answers by step key, as returned by `toAnswer` or contained in a saved draft. */
export type SurveyAnswers = Partial<Record<SurveyStepKey, unknown>>

/** Whether the step is visible after the given answers. Answers to steps that have been hidden since then count too. */
export const isStepVisible = ({ dependsOn }: SurveyStep, answers: SurveyAnswers) =>
  !dependsOn || [answers[dependsOn.key]].flat().some(value => dependsOn.includes.includes(value as string))

/** Returns the index of the first visible step without an answer; 0 if all have one. */
export const findFirstUnansweredIndex = (steps: SurveyStep[], answers: SurveyAnswers) =>
  Math.max(
    0,
    steps.findIndex(step => !(step.key in answers) && isStepVisible(step, answers)),
  )
