import { isSurveyCompleted } from '@/api/survey'
import { useAppStore } from '@/store/app'
import { storage } from '@/utils/storage/cache'

const DAY_MS = 86_400_000

const getReminderKey = () => `survey_remind_${useAppStore().uid}` as const

/**
 * Whether to remind the user to fill in the survey: once a day until it is completed, but never if the app is in
 * simplified Chinese.
 */
export async function isSurveyReminderDue() {
  const locale = storage.getItem('platformLocale') as string
  if (locale === 'zh' || locale === 'zh-CN') return false
  const { data } = await isSurveyCompleted()
  const lastReminderAt = Number(storage.getItem(getReminderKey()) || NaN)
  return data !== true && !(Math.abs(Date.now() - lastReminderAt) <= DAY_MS)
}

/** Stores the time of the reminder, so that the next one is shown a day later. */
export const storeSurveyReminderTime = () => storage.setItem(getReminderKey(), Date.now())
