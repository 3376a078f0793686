/** Decides when the app may ask for a store rating, from the user's actions and the previous prompts. */

/** The counter that each event increments; "addRestaurant" sets a flag instead. */
const COUNTERS = {
  launch: 'launchCount',
  clickRestaurant: 'clickRestaurantCount',
  favorite: 'favoriteCount',
  comment: 'commentCount',
  like: 'likeCount',
  scanSuccess: 'scanSuccessCount',
  supplierVerified: 'verificationCount',
  buyerVerified: 'verificationCount',
  clickTravelProduct: 'clickTravelProductCount',
  clickTravelAlbum: 'clickTravelAlbumCount',
  ingredientDetailView: 'ingredientDetailViewCount',
} as const

export type ReviewEvent = keyof typeof COUNTERS | 'addRestaurant'

/** The initial record. Times are timestamps in milliseconds; 0 means never. */
const FRESH_RECORD = {
  launchCount: 0,
  clickRestaurantCount: 0,
  favoriteCount: 0,
  commentCount: 0,
  likeCount: 0,
  scanSuccessCount: 0,
  verificationCount: 0,
  addRestaurantSuccess: false,
  clickTravelProductCount: 0,
  clickTravelAlbumCount: 0,
  ingredientDetailViewCount: 0,
  /** Prompts in the current period, which starts with the first of them. */
  reviewPromptShownCount: 0,
  firstPromptTime: 0,
  lastPromptTime: 0,
  /** An attempt means that the store rating was opened. */
  lastReviewAttemptTime: 0,
  reviewAttemptCount: 0,
  guidePromptShownCount: 0,
}

export type PromptRecord = typeof FRESH_RECORD & {
  deviceInfo?: { os: string; language: string; region: string; isGooglePlayDevice: boolean; lastUpdateTime: number }
}

export const DEFAULT_RULES = {
  minLaunchCount: 2,
  minClickRestaurant: 1,
  minFavoriteCount: 1,
  minCommentCount: 1,
  minLikeCount: 1,
  minScanSuccessCount: 1,
  minVerificationCount: 1,
  minClickTravelProduct: 1,
  minClickTravelAlbum: 1,
  minIngredientDetailViewCount: 1,
  cooldownDays: 7,
}

export const appleRules = { maxPromptsPerYear: 3, yearlyResetDays: 365, minCooldownDays: 7, reviewAttemptCooldownDays: 180 }
export const googlePlayRules = { maxPromptsPerQuarter: 3, quarterlyResetDays: 90, minCooldownDays: 7, reviewAttemptCooldownDays: 180 }

/** Maximum number of prompts per period. */
export interface PromptLimit {
  prompts: number
  days: number
}
export const applePromptLimit: PromptLimit = { prompts: appleRules.maxPromptsPerYear, days: appleRules.yearlyResetDays }
export const googlePlayPromptLimit: PromptLimit = { prompts: googlePlayRules.maxPromptsPerQuarter, days: googlePlayRules.quarterlyResetDays }

const TIME_FIELDS = ['firstPromptTime', 'lastPromptTime', 'lastReviewAttemptTime'] as const

/** Completes the stored record. Times in the future, caused by a wrong clock, are replaced by the current time. */
export function readPromptRecord(stored: unknown, now: number): PromptRecord {
  const record: PromptRecord = { ...FRESH_RECORD, ...(typeof stored === 'object' && (stored as PromptRecord)) }
  for (const time of TIME_FIELDS) record[time] = Math.min(record[time], now)
  return record
}

/** Returns false for an unknown event. */
export function countEvent(record: PromptRecord, event: string): boolean {
  if (event === 'addRestaurant') record.addRestaurantSuccess = true
  else if (Object.hasOwn(COUNTERS, event)) record[COUNTERS[event as keyof typeof COUNTERS]]++
  else return false
  return true
}

/** At least one of these conditions must be met. */
export function activityConditions(record: PromptRecord, rules: typeof DEFAULT_RULES) {
  const buildCondition = (count: number, required: number) => ({ count, required, satisfied: count >= required })
  return {
    clickRestaurant: buildCondition(record.clickRestaurantCount, rules.minClickRestaurant),
    favorite: buildCondition(record.favoriteCount, rules.minFavoriteCount),
    addRestaurant: { satisfied: record.addRestaurantSuccess },
    comment: buildCondition(record.commentCount, rules.minCommentCount),
    like: buildCondition(record.likeCount, rules.minLikeCount),
    scanSuccess: buildCondition(record.scanSuccessCount, rules.minScanSuccessCount),
    verification: buildCondition(record.verificationCount, rules.minVerificationCount),
    clickTravelProduct: buildCondition(record.clickTravelProductCount, rules.minClickTravelProduct),
    clickTravelAlbum: buildCondition(record.clickTravelAlbumCount, rules.minClickTravelAlbum),
    ingredientDetailView: buildCondition(record.ingredientDetailViewCount, rules.minIngredientDetailViewCount),
  }
}

export const satisfiedActivities = (record: PromptRecord, rules: typeof DEFAULT_RULES) =>
  Object.entries(activityConditions(record, rules)).flatMap(([name, { satisfied }]) => (satisfied ? [name] : []))

/** Whether the user has launched the app often enough and met an activity condition. Ignores cooldowns. */
export const isEngaged = (record: PromptRecord, rules: typeof DEFAULT_RULES) => record.launchCount >= rules.minLaunchCount && satisfiedActivities(record, rules).length > 0

export const getCooldownDays = (rules: typeof DEFAULT_RULES) => Math.max(rules.cooldownDays, appleRules.minCooldownDays)

const isWithin = (days: number, time: number, now: number) => time > 0 && (now - time) / 86_400_000 < days

/** Resets the prompt count and the cooldown when the period has ended. Returns whether it did. */
export function resetExpiredWindow(record: PromptRecord, { days }: PromptLimit, now: number): boolean {
  const hasEnded = record.firstPromptTime > 0 && (now - record.firstPromptTime) / 86_400_000 > days
  if (hasEnded) Object.assign(record, { reviewPromptShownCount: 0, firstPromptTime: 0, lastPromptTime: 0 })
  return hasEnded
}

export const canPrompt = (record: PromptRecord, rules: typeof DEFAULT_RULES, limit: PromptLimit | undefined, now: number) =>
  !(limit && record.reviewPromptShownCount >= limit.prompts) &&
  !isWithin(appleRules.reviewAttemptCooldownDays, record.lastReviewAttemptTime, now) &&
  !isWithin(getCooldownDays(rules), record.lastPromptTime, now) &&
  isEngaged(record, rules)
