import type { Id, Reader } from '@/utils/server/read'
import { or, record, table } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** The saved answer of one step. `answer` is always a list. */
export interface PartialAnswer {
  userId: Id | null
  stepKey: string
  stepType: string
  answer: string[]
  /** In milliseconds. */
  timestamp: number
}

export interface FinalAnswer {
  userId: Id | null
  complete: true
  stepKey: 'final'
  /** The final comment. */
  answer: string
  timestamp: number
}

/** Kept short so that the survey does not block the user; unsent answers are sent again later. */
const SURVEY_TIMEOUT_MS = 8000

/** Accepts answers of all survey versions, which the survey validates itself. */
const anything: Reader<unknown> = value => value
const draft = or(record({ answers: table(anything) }), null)

export const fetchDraft = (signal: AbortSignal) => backend.get('survey/draft', undefined, { read: draft, signal, isBackground: true })
export const savePartialAnswer = (step: PartialAnswer) => backend.post('survey/partial', step, { timeout: SURVEY_TIMEOUT_MS, onLostResponse: 'repeatable' })
/** Any value other than `true` means not completed. */
export const isSurveyCompleted = () => backend.get('survey/completed', undefined, { read: value => value === true, isBackground: true, timeout: SURVEY_TIMEOUT_MS })
export const finalizeSurvey = (end: FinalAnswer) =>
  backend.post('survey/final', end, {
    timeout: SURVEY_TIMEOUT_MS,
    onLostResponse: () => async () => {
      const completed = await isSurveyCompleted()
      return completed.data && completed
    },
  })

/** Sends the answers of a role's questionnaire. This requires no account. */
export const sendQuestionnaire = (report: object) => backend.post('survey/questionnaire', report, { noAuth: true, onLostResponse: 'unknown' })

export interface VisitRecord {
  userType: 'supplier'
  userId: Id | null
  timestamp: number
  deviceInfo: Record<'platform' | 'model' | 'system' | 'language' | 'version', string>
}
export const logVisit = (visit: VisitRecord) => backend.post('survey/visit', visit, { noAuth: true, isBackground: true, onLostResponse: 'repeatable' })
