import type { Id, Reader } from '@/utils/server/read'
import { or, record, table } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** What was saved of a step; `answer` is a list, whatever the step asks. */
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
  /** The comment at the end. */
  answer: string
  timestamp: number
}

/** The survey is no reason to wait for long: what did not arrive goes out again. */
const SURVEY_TIMEOUT_MS = 8000

/** Answers of every version so far: the survey itself reads them. */
const anything: Reader<unknown> = value => value
const draft = or(record({ answers: table(anything) }), null)

export const fetchDraft = (signal: AbortSignal) => backend.get('survey/draft', undefined, { read: draft, signal, isBackground: true })
export const savePartialAnswer = (step: PartialAnswer) => backend.post('survey/partial', step, { timeout: SURVEY_TIMEOUT_MS, onLostResponse: 'repeatable' })
/** Nothing but `true` says so. */
export const isSurveyCompleted = () => backend.get('survey/completed', undefined, { read: value => value === true, isBackground: true, timeout: SURVEY_TIMEOUT_MS })
export const finalizeSurvey = (end: FinalAnswer) =>
  backend.post('survey/final', end, {
    timeout: SURVEY_TIMEOUT_MS,
    onLostResponse: () => async () => {
      const completed = await isSurveyCompleted()
      return completed.data && completed
    },
  })

/** The answers of a role's questionnaire. Nobody needs an account for it. */
export const sendQuestionnaire = (report: object) => backend.post('survey/questionnaire', report, { noAuth: true, onLostResponse: 'unknown' })

export interface VisitRecord {
  userType: 'supplier'
  userId: Id | null
  timestamp: number
  deviceInfo: Record<'platform' | 'model' | 'system' | 'language' | 'version', string>
}
export const logVisit = (visit: VisitRecord) => backend.post('survey/visit', visit, { noAuth: true, isBackground: true, onLostResponse: 'repeatable' })
