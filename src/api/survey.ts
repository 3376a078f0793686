import { flag, or } from '@/utils/server/read'
import { request } from '@/utils/server/request'

export const isSurveyCompleted = () => request.get('survey/completed', undefined, { read: or(flag, false), quiet: true })
