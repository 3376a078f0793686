import type { CountryChoice, CountryRecord } from '@/api/country'
import type { Json } from './core'

/** What the surveys keep of its user. */
export interface SurveyOfUser {
  /** What was last picked for each field, for its list to begin with. */
  surveyFromCountry: Json<CountryChoice>
  surveyLivingCountry: Json<CountryChoice>
  selectedPhoneCode: Json<CountryRecord>
  selectedWhatsAppCode: Json<CountryRecord>
  /** The trader's answers, written by earlier versions: `userInput.ts` moves them to the other forms. */
  survey_progress_trader: { uid?: number | string; answers: Record<string, unknown> }
  /** When the questionnaire was opened, in milliseconds. */
  survey_start_time: number
}
