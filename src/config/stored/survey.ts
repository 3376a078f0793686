import type { CountryChoice, CountryRecord } from '@/api/country'
import type { Json } from './core'

/** Survey data of one user. */
export interface SurveyOfUser {
  /** The last choice for each field, preselected in its list. */
  surveyFromCountry: Json<CountryChoice>
  surveyLivingCountry: Json<CountryChoice>
  selectedPhoneCode: Json<CountryRecord>
  selectedWhatsAppCode: Json<CountryRecord>
  /** Answers of the trader survey from earlier versions: `userInput.ts` moves them to the form store. */
  survey_progress_trader: { uid?: number | string; answers: Record<string, unknown> }
  /** When the questionnaire was opened, in milliseconds. */
  survey_start_time: number
}
