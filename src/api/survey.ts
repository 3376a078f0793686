import type { Id, Schema } from '@/utils/server/read'
import { withDefault, record, dictionary } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { sendInOrder } from '@/utils/server/sendInOrder'

/** The answer to one question of the onboarding survey, sent when the user continues. */
export interface SurveyStepAnswer {
  userId: Id | null
  stepKey: string
  stepType: string
  answer: string[]
  /** In milliseconds. */
  timestamp: number
}

/** Sent when the user has finished the onboarding survey. */
export interface SurveyCompletion {
  userId: Id | null
  complete: true
  stepKey: 'final'
  /** What the user has written at the end. */
  answer: string
  timestamp: number
}

/** Short, because the user waits for these requests. The survey sends unsaved answers again later. */
const SURVEY_TIMEOUT_MS = 8000

/** The survey itself validates the saved answers, because they may be from an older version of its questions. */
const unvalidatedSchema: Schema<unknown> = value => value
const draftSchema = withDefault(record({ answers: dictionary(unvalidatedSchema) }), null)

/** Returns the saved answers of the unfinished survey for new users, or null. */
export const fetchDraft = (signal: AbortSignal) =>
  backend.get('survey/draft', undefined, { schema: draftSchema, signal, isBackground: true })
export const savePartialAnswer = sendInOrder((answer: SurveyStepAnswer) =>
  backend.post('survey/partial', answer, { timeout: SURVEY_TIMEOUT_MS, onLostResponse: 'repeatable' }),
)
/** Returns whether the user has finished the survey. */
export const isSurveyCompleted = () =>
  backend.get('survey/completed', undefined, {
    schema: value => value === true,
    isBackground: true,
    timeout: SURVEY_TIMEOUT_MS,
  })
/** Marks the survey as completed, so that it is never shown again. Must only be called when all answers are saved. */
export const finalizeSurvey = (completion: SurveyCompletion) =>
  backend.post('survey/final', completion, {
    timeout: SURVEY_TIMEOUT_MS,
    onLostResponse: () => async () => {
      const completed = await isSurveyCompleted()
      return completed.data && completed
    },
  })

/** Sends the questionnaire for traders, suppliers or students, who need no account for it. */
export const sendQuestionnaire = (answers: object) =>
  backend.post('survey/questionnaire', answers, { noAuth: true, onLostResponse: 'repeatable' })

/** Sent when somebody opens the questionnaire for suppliers. */
export interface SurveyVisit {
  userType: 'supplier'
  userId: Id | null
  timestamp: number
  deviceInfo: Record<'platform' | 'model' | 'system' | 'language' | 'version', string>
}
export const logVisit = (visit: SurveyVisit) =>
  backend.post('survey/visit', visit, { noAuth: true, isBackground: true, onLostResponse: 'repeatable' })
