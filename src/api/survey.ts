import { request } from '@/utils/server/request'

/** Done only when the answer is exactly true. */
export const isSurveyCompleted = () => request.get<boolean>('survey/completed', undefined, { quiet: true })
