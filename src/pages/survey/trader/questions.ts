import {
  createCountryOption,
  createDollarOption,
  createOptions,
  createDurationOption,
  createYearsOption,
  type QuestionnaireStep,
} from '@/components/survey/questionnaire'
import { t } from '@/locale/translator'

export const getTraderSteps = (): QuestionnaireStep[] => [
  {
    id: 'basic-info',
    title: t('survey.steps.company'),
    component: 'basic-info',
    fields: [
      { name: 'company_name', type: 'text', required: true },
      {
        name: 'company_type',
        type: 'single',
        required: true,
        options: createOptions(
          'wholesaler importer distributor retailer restaurant_chain supermarket ecommerce group_purchasing other',
        ),
      },
      {
        name: 'country',
        type: 'single',
        required: true,
        options: [
          createCountryOption('china', 'CN'),
          createCountryOption('usa', 'US'),
          createCountryOption('canada', 'CA'),
          createCountryOption('uk', 'GB'),
          createCountryOption('germany', 'DE'),
          createCountryOption('france', 'FR'),
          createCountryOption('australia', 'AU'),
          createCountryOption('japan', 'JP'),
          createCountryOption('korea', 'KR'),
          createCountryOption('malaysia', 'MY'),
          createCountryOption('indonesia', 'ID'),
          createCountryOption('uae', 'AE'),
          createCountryOption('saudi_arabia', 'SA'),
          ...createOptions('other'),
        ],
      },
      {
        name: 'years_in_business',
        type: 'single',
        required: true,
        options: [
          createDurationOption('less_than_1', 0, 1, 'year'),
          createDurationOption('1-3_years', 1, 3, 'year'),
          createDurationOption('3-5_years', 3, 5, 'year'),
          createDurationOption('5-10_years', 5, 10, 'year'),
          createDurationOption('more_than_10', 10, Infinity, 'year'),
        ],
      },
    ],
  },
  {
    id: 'product-category',
    title: t('survey.steps.categories'),
    component: 'product-category',
    maxSelections: 5,
    categories: [
      { id: 'halal_meat', subCategories: ['beef', 'lamb', 'chicken', 'duck', 'processed_meat'] },
      {
        id: 'snacks_beverages',
        subCategories: ['chips', 'cookies', 'chocolate', 'juice', 'soft_drinks', 'tea_coffee'],
      },
      { id: 'dairy_products', subCategories: ['milk', 'cheese', 'yogurt', 'butter', 'cream'] },
      { id: 'frozen_foods', subCategories: ['frozen_meat', 'frozen_vegetables', 'ready_meals', 'pastry'] },
      { id: 'spices_condiments', subCategories: ['spices', 'sauces', 'olive_oil', 'vinegar'] },
      {
        id: 'dates_dried_fruits',
        subCategories: ['medjool_dates', 'deglet_nour', 'dried_apricots', 'raisins', 'nuts'],
      },
      { id: 'personal_care', subCategories: ['cosmetics', 'skin_care', 'hair_care', 'perfumes', 'soap'] },
      { id: 'muslim_fashion', subCategories: ['hijab', 'abaya', 'thobe', 'modest_clothing', 'prayer_clothes'] },
    ],
  },
  {
    id: 'transaction-capability',
    title: t('survey.steps.capability'),
    component: 'transaction-capability',
    fields: [
      {
        name: 'annual_purchase_volume',
        type: 'single',
        required: true,
        options: [
          createDollarOption('less_than_100k', 0, 100_000),
          createDollarOption('100k-500k', 100_000, 500_000),
          createDollarOption('500k-1m', 500_000, 1_000_000),
          createDollarOption('1m-5m', 1_000_000, 5_000_000),
          createDollarOption('more_than_5m', 5_000_000, Infinity),
        ],
      },
      {
        name: 'purchase_frequency',
        type: 'single',
        required: true,
        options: createOptions('weekly monthly quarterly biannually annually irregular'),
      },
      { name: 'target_price_range', type: 'single', options: createOptions('budget mid_range premium luxury') },
      {
        name: 'lead_time_requirement',
        type: 'single',
        required: true,
        options: [
          createDurationOption('within_1_week', 0, 1, 'week'),
          createDurationOption('2-4_weeks', 2, 4, 'week'),
          createDurationOption('1-2_months', 1, 2, 'month'),
          createDurationOption('2-3_months', 2, 3, 'month'),
          createDurationOption('more_than_3_months', 3, Infinity, 'month'),
        ],
      },
      {
        name: 'cooperation_intention',
        type: 'multi',
        options: createOptions(
          'spot_purchase long_term_cooperation exclusive_distribution oem_odm co_branding investment',
        ),
      },
    ],
  },
  {
    id: 'contact-info',
    title: t('survey.steps.contact'),
    component: 'basic-info',
    fields: [
      { name: 'contact_person', type: 'text', required: true },
      { name: 'job_title', type: 'text' },
      { name: 'phone', type: 'tel', required: true },
      { name: 'email', type: 'email', required: true },
      { name: 'wechat', type: 'text' },
      { name: 'whatsapp', type: 'tel' },
    ],
  },
  {
    id: 'additional-info',
    title: t('survey.steps.more'),
    component: 'basic-info',
    fields: [
      {
        name: 'age_group',
        type: 'single',
        options: [
          createYearsOption('under_25', 0, 25),
          createYearsOption('25-34', 25, 34),
          createYearsOption('35-44', 35, 44),
          createYearsOption('45-54', 45, 54),
          createYearsOption('over_55', 55, Infinity),
        ],
      },
      {
        name: 'source_channel',
        type: 'multi',
        options: createOptions(
          'search_engine social_media friend_recommendation exhibition industry_report advertisement other',
        ),
      },
      { name: 'additional_requirements', type: 'textarea', maxlength: 500 },
    ],
  },
  { id: 'lead-capture', title: t('survey.steps.review'), component: 'lead-capture' },
]
