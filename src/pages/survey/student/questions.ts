import {
  createDollarOption,
  createLanguageOption,
  createOptions,
  createDurationOption,
  translateSurveyValue,
  type RoleConfiguration,
} from '@/components/survey/questionnaire'

export const studentQuestionnaire: RoleConfiguration = {
  basicInfo: [
    {
      name: 'study_level',
      type: 'single',
      required: true,
      options: createOptions('undergraduate masters phd language_course vocational research'),
    },
    {
      name: 'current_status',
      type: 'single',
      required: true,
      options: createOptions('prospective applied admitted current graduated planning'),
    },
    { name: 'country_of_origin', type: 'country', required: true },
    { name: 'study_destination', type: 'country', required: true },
  ],
  categories: [
    {
      id: 'admission_support',
      subCategories: [
        'university_selection',
        'application_guidance',
        'document_preparation',
        'visa_assistance',
        'scholarship_guidance',
      ],
    },
    {
      id: 'accommodation',
      subCategories: ['on_campus', 'off_campus', 'halal_friendly', 'shared_housing', 'family_accommodation'],
    },
    {
      id: 'settlement_services',
      subCategories: ['airport_pickup', 'bank_account', 'mobile_sim', 'local_registration', 'orientation_tour'],
    },
    {
      id: 'academic_support',
      subCategories: ['tutoring', 'language_classes', 'study_groups', 'research_assistance', 'career_guidance'],
    },
    {
      id: 'daily_life',
      subCategories: ['halal_food', 'prayer_facilities', 'healthcare', 'transportation', 'grocery_delivery'],
    },
    {
      id: 'community_networking',
      subCategories: [
        'student_community',
        'cultural_events',
        'religious_gatherings',
        'sports_activities',
        'volunteer_opportunities',
      ],
    },
    {
      id: 'financial_services',
      subCategories: ['money_transfer', 'halal_banking', 'part_time_jobs', 'scholarship_info', 'budget_planning'],
    },
    {
      id: 'travel_recreation',
      subCategories: ['local_tours', 'travel_discounts', 'holiday_packages', 'adventure_activities', 'family_visits'],
    },
  ],
  infoStep: { title: 'survey.student.infoStep.title', content: 'survey.student.infoStep.content' },
  transactionCapability: [
    {
      name: 'timeline',
      type: 'single',
      required: true,
      options: [
        ...createOptions('immediate'),
        createDurationOption('within_3_months', 0, 3, 'month'),
        createDurationOption('3_to_6_months', 3, 6, 'month'),
        createDurationOption('6_to_12_months', 6, 12, 'month'),
        ...createOptions('next_academic_year planning_only'),
      ],
    },
    {
      name: 'budget_range',
      type: 'single',
      required: true,
      options: [
        createDollarOption('low', 1000, 3000),
        createDollarOption('moderate', 3000, 8000),
        createDollarOption('comfortable', 8000, 15_000),
        createDollarOption('high', 15_000, 30_000),
        createDollarOption('premium', 30_000, Infinity),
        { value: 'scholarship', title: () => translateSurveyValue('scholarship_dependent') },
      ],
    },
    {
      name: 'duration_of_stay',
      type: 'single',
      required: true,
      options: [
        createDurationOption('short_term', 1, 6, 'month'),
        createDurationOption('one_year', 12, 12, 'month'),
        ...createOptions('bachelors masters phd'),
        { value: 'indefinite', title: () => translateSurveyValue('not_sure') },
      ],
    },
    {
      name: 'accommodation_preference',
      type: 'single',
      required: true,
      options: createOptions('dormitory shared_apartment private_apartment homestay off_campus not_sure'),
    },
    {
      name: 'halal_requirements',
      type: 'multi',
      required: true,
      options: [
        ...createOptions('halal_food prayer_space separate_facilities islamic_community religious_guidance'),
        { value: 'moderate', title: () => translateSurveyValue('nothing_strict') },
      ],
    },
    {
      name: 'support_priority',
      type: 'multi',
      required: true,
      options: createOptions('admission accommodation visa financial settlement community'),
    },
    {
      name: 'funding_source',
      type: 'single',
      required: true,
      options: createOptions('self_funded family scholarship sponsorship loan combination'),
    },
    {
      name: 'communication_preference',
      type: 'multi',
      required: true,
      options: createOptions('email whatsapp wechat telegram video_call phone'),
    },
  ],
  leadCapture: [
    { name: 'full_name', type: 'text', required: true },
    { name: 'date_of_birth', type: 'date', required: true },
    { name: 'email', type: 'email', required: true },
    { name: 'phone', type: 'tel', required: true },
    { name: 'whatsapp', type: 'tel' },
    { name: 'current_university', type: 'text' },
    { name: 'desired_major', type: 'text' },
    { name: 'emergency_contact', type: 'text' },
    {
      name: 'language_proficiency',
      type: 'multi',
      options: [
        createLanguageOption('english', 'en'),
        createLanguageOption('arabic', 'ar'),
        createLanguageOption('chinese', 'zh'),
        createLanguageOption('french', 'fr'),
        createLanguageOption('spanish', 'es'),
        createLanguageOption('german', 'de'),
        createLanguageOption('japanese', 'ja'),
        createLanguageOption('korean', 'ko'),
      ],
    },
    { name: 'additional_info', type: 'textarea', maxlength: 500 },
    { name: 'consent_for_followup', type: 'single', required: true, options: createOptions('yes no') },
  ],
}
