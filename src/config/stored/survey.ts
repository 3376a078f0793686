import type { CountryChoice, CountryRecord } from '@/api/country'
import type { Json } from './core'

/** What the surveys keep of its user. */
export interface SurveyOfUser {
  /** What was last picked for each field, for its list to begin with. */
  surveyFromCountry: Json<CountryChoice>
  surveyLivingCountry: Json<CountryChoice>
  selectedPhoneCode: Json<CountryRecord>
  selectedWhatsAppCode: Json<CountryRecord>
  /** The trader's answers, where an earlier version stored them: `userInput.ts` brings them to the other forms. */
  survey_progress_trader: { uid?: number | string; answers: Record<string, unknown> }
  /** When the questionnaire was opened, in milliseconds. */
  survey_start_time: number
}
