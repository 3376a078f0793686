import type { CountryChoice, CountryRecord } from '@/api/country'
import type { Json } from './core'

/** Stored data of one user for the survey. */
export interface SurveyOfUser {
  /**
   * The countries last chosen in the survey: `surveyLivingCountry` for the question where the user lives,
   * `surveyFromCountry` for all others. The country list preselects them.
   */
  surveyFromCountry: Json<CountryChoice>
  surveyLivingCountry: Json<CountryChoice>
  /**
   * The countries whose calling codes were last chosen for phone and WhatsApp numbers, in the survey or for an address.
   * Never read.
   */
  selectedPhoneCode: Json<CountryRecord>
  selectedWhatsAppCode: Json<CountryRecord>
  /** The first answers to the survey for traders. Never written: the survey stores its answers like other forms. */
  survey_progress_trader: Record<string, unknown>
  /** When the user has opened the questionnaire, in milliseconds. */
  survey_start_time: number
}
