import { isSurveyCompleted } from '@/api/survey'
import { CacheKeys } from '@/config/stored'
import { loadCountryList } from '@/services/place/countryList'
import { useAppStore } from '@/store/app'
import { storage, writeRecord } from '@/utils/storage/cache'

const DAY_MS = 86_400_000

/** Stores the nearest country as the default for calling codes. */
export async function loadingCountryList() {
  const [nearest] = (await loadCountryList()) ?? []
  if (nearest) writeRecord(CacheKeys.DEFAULT_COUNTRY, nearest)
}

const getReminderKey = () => `survey_remind_${useAppStore().uid}` as const

/** Whether to remind the user to finish the survey: once a day, and never in Chinese. */
export async function isSurveyDue() {
  const locale = storage.getItem('platformLocale') as string
  if (locale === 'zh' || locale === 'zh-CN') return false
  const { data } = await isSurveyCompleted()
  const last = Number(storage.getItem(getReminderKey()) || NaN)
  return data !== true && !(Math.abs(Date.now() - last) <= DAY_MS)
}

export const surveyAnswered = () => storage.setItem(getReminderKey(), Date.now())
