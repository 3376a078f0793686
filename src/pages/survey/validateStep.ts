import { validatePhoneFormat, validatePhone } from '@/components/form/phone'
import { t } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'
import type { FormErrors } from '@/utils/form/validation'
import { getNationalNumber, type SurveyForm } from './answers'
import { MAX_SELECTED_OPTIONS, type SurveyStep } from './steps'

/** Returns the errors of the step's fields, by field name. */
export function validateStep({ key, type, required }: SurveyStep, form: SurveyForm): FormErrors {
  if (key === 'open') return {}
  if (key === 'contact_info') {
    const { phone, email, whatsapp, wechat, skipped } = form.contact_info
    const phoneNumber = getNationalNumber(phone)
    return {
      contact:
        !skipped &&
        ![phoneNumber, email, getNationalNumber(whatsapp), wechat].some(value => value.trim()) &&
        t('survey.contact.validationAtLeastOne'),
      email: Boolean(email.trim()) && !isEmail(email.trim()) && t('survey.contact.validationEmail'),
      phone: Boolean(phoneNumber) && validatePhone(phone),
      whatsapp: Boolean(getNationalNumber(whatsapp)) && validatePhoneFormat(whatsapp),
    }
  }
  if (key === 'basicInfo') {
    const { fromCountry, livingCountry, ageRange, channels } = form.basicInfo
    return {
      fromCountry: !fromCountry && t('survey.validation.fromCountryRequired'),
      livingCountry: !livingCountry && t('survey.validation.livingCountryRequired'),
      ageRange: !ageRange && t('survey.validation.ageRequired'),
      channels: !channels.length && t('survey.validation.channelsRequired'),
    }
  }
  if (key === 'travelDetail') {
    const { city, budget, companion, activities, priority } = form.travelDetail
    return {
      city: !city.trim() && t('survey.travelDetail.validation.cityRequired'),
      budget: !budget && t('survey.travelDetail.validation.budgetRequired'),
      companion: !companion && t('survey.travelDetail.validation.companionRequired'),
      activities: !activities.length && t('survey.travelDetail.validation.activitiesMin', { count: 1 }),
      priority: !priority && t('survey.travelDetail.validation.priorityRequired'),
    }
  }
  const { length: selectedCount } = form[key].chosen
  if (!required) return {}
  if (!selectedCount)
    return {
      choice:
        type === 'single' ? t('survey.validation.singleRequired') : t('survey.validation.minSelections', { count: 1 }),
    }
  return {
    choice:
      type === 'multi' &&
      selectedCount > MAX_SELECTED_OPTIONS &&
      t('survey.validation.maxSelections', { count: MAX_SELECTED_OPTIONS }),
  }
}
