import {
  createOptions,
  createDurationOption,
  translateSurveyValue,
  type Answers,
  type RoleConfiguration,
} from '@/components/survey/questionnaire'

export const supplierQuestionnaire: RoleConfiguration = {
  basicInfo: [
    {
      name: 'company_type',
      type: 'single',
      required: true,
      options: createOptions('manufacturer processor farm export_company trading_company wholesaler'),
    },
    {
      name: 'production_capacity',
      type: 'single',
      required: true,
      options: [
        { value: 'small', range: '<1 t' },
        { value: 'medium', range: '1–10 t' },
        { value: 'large', range: '10–100 t' },
        { value: 'industrial', range: '>100 t' },
      ],
    },
    {
      name: 'target_markets',
      type: 'multi',
      required: true,
      options: createOptions('domestic middle_east southeast_asia europe north_america africa'),
    },
    {
      name: 'years_in_business',
      type: 'single',
      required: true,
      options: [
        createDurationOption('<1', 0, 1, 'year'),
        createDurationOption('1-3', 1, 3, 'year'),
        createDurationOption('3-5', 3, 5, 'year'),
        createDurationOption('5-10', 5, 10, 'year'),
        createDurationOption('>10', 10, Infinity, 'year'),
      ],
    },
  ],
  categories: [
    {
      id: 'halal_meat_poultry',
      subCategories: ['fresh_beef', 'frozen_chicken', 'lamb_cuts', 'processed_meat', 'mechanically_deboned'],
    },
    {
      id: 'snacks_confectionery',
      subCategories: ['halal_cookies', 'chips_crisps', 'chocolate_bars', 'gummies_candies', 'nuts_seeds'],
    },
    {
      id: 'beverages',
      subCategories: ['soft_drinks', 'fruit_juices', 'energy_drinks', 'dairy_beverages', 'halal_wines'],
    },
    {
      id: 'dates_products',
      subCategories: ['medjool_dates', 'deglet_nour', 'date_paste', 'date_vinegar', 'date_syrup'],
    },
    {
      id: 'frozen_ready_meals',
      subCategories: ['frozen_meals', 'frozen_pastries', 'frozen_vegetables', 'ready_to_cook'],
    },
    {
      id: 'ingredients_additives',
      subCategories: ['halal_gelatin', 'emulsifiers', 'flavors', 'colors', 'preservatives'],
    },
    {
      id: 'packaging_materials',
      subCategories: ['halal_compliant', 'flexible_packaging', 'rigid_packaging', 'labels'],
    },
  ],
  infoStep: { title: 'survey.supplier.infoStep.title', content: 'survey.supplier.infoStep.content' },
  transactionCapability: [
    { name: 'monthly_capacity', type: 'range', required: true, min: 0, max: 1_000_000, step: 100, unit: 'kg' },
    { name: 'min_order_quantity', type: 'range', required: true, min: 0, max: 10_000, step: 10, unit: 'kg' },
    {
      name: 'lead_time',
      type: 'single',
      required: true,
      options: [
        createDurationOption('immediate', 1, 3, 'day'),
        createDurationOption('short', 1, 1, 'week'),
        createDurationOption('medium', 2, 4, 'week'),
        createDurationOption('long', 1, 2, 'month'),
        { value: 'custom', title: () => translateSurveyValue('negotiable') },
      ],
    },
    {
      name: 'certifications',
      type: 'multi',
      required: true,
      options: createOptions('halal iso22000 haccp brc ifs usda eu_organic'),
    },
    {
      name: 'export_experience',
      type: 'single',
      required: true,
      options: createOptions('none domestic_only regional international global'),
    },
    {
      name: 'samples_available',
      type: 'single',
      required: true,
      options: [
        ...createOptions('yes_free yes_paid no'),
        { value: 'custom', title: () => translateSurveyValue('negotiable') },
      ],
    },
    {
      name: 'payment_terms',
      type: 'multi',
      required: true,
      options: createOptions('tt_in_advance tt_on_delivery lc_at_sight lc_usance dp open_account'),
    },
    {
      name: 'customization_ability',
      type: 'multi',
      options: createOptions('private_label oem odm small_batches packaging_design recipe_development'),
    },
  ],
  leadCapture: [
    { name: 'contact_person', type: 'text', required: true },
    { name: 'company_name', type: 'text', required: true },
    { name: 'factory_location', type: 'text', required: true },
    { name: 'email', type: 'email', required: true },
    { name: 'phone', type: 'tel', required: true },
    { name: 'whatsapp', type: 'tel' },
    { name: 'website', type: 'url' },
    { name: 'catalog_available', type: 'single', required: true, options: createOptions('yes no on_request') },
    {
      name: 'communication_preference',
      type: 'multi',
      required: true,
      options: createOptions('email whatsapp wechat phone video_call'),
    },
    {
      name: 'best_time',
      type: 'multi',
      options: createOptions('weekday_morning weekday_afternoon weekday_evening weekend'),
    },
  ],
}

/** Points for the qualification score, by answer. */
const PRODUCTION_CAPACITY_POINTS: Record<string, number> = { industrial: 30, large: 20, medium: 15, small: 10 }
const CERTIFICATION_POINTS: Record<string, number> = { halal: 25, iso22000: 15, haccp: 10, brc: 10 }
const EXPORT_EXPERIENCE_POINTS: Record<string, number> = { global: 20, international: 15, regional: 10 }

const getPoints = (points: Record<string, number>, answer: unknown) => points[String(answer)] ?? 0

function getMonthlyCapacityPoints(answer: unknown) {
  const kilograms = Number.parseInt(String(answer), 10) || 0
  return kilograms > 50_000 ? 15 : kilograms > 10_000 ? 10 : kilograms > 1000 ? 5 : 0
}

/** Returns a score from 0 to 100 for how well a supplier is prepared for export. Expects the answers by step id. */
export function calculateQualificationScore({
  basic_info: basicInfo = {},
  transaction_capability: capability = {},
}: Record<string, Answers>) {
  const certificationPoints = [capability.certifications ?? []]
    .flat()
    .reduce((sum: number, certification) => sum + getPoints(CERTIFICATION_POINTS, certification), 0)
  return Math.min(
    100,
    getPoints(PRODUCTION_CAPACITY_POINTS, basicInfo.production_capacity) +
      certificationPoints +
      getPoints(EXPORT_EXPERIENCE_POINTS, capability.export_experience) +
      getMonthlyCapacityPoints(capability.monthly_capacity),
  )
}
