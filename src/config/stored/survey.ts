import type { CountryChoice, CountryRecord } from '@/api/country'
import type { Json } from './core'

/** Stored data of one user for the survey. */
export interface SurveyOfUser {
  /** What the user has last chosen in each picker, which selects it again. */
  surveyFromCountry: Json<CountryChoice>
  surveyLivingCountry: Json<CountryChoice>
  selectedPhoneCode: Json<CountryRecord>
  selectedWhatsAppCode: Json<CountryRecord>
  /** Answers to the survey for traders, as older versions of the app have stored them. `userInput.ts` moves them to where forms are stored. */
  survey_progress_trader: { uid?: number | string; answers: Record<string, unknown> }
  /** When the user has opened the questionnaire, in milliseconds. */
  survey_start_time: number
}
