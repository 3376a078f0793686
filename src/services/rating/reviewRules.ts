// When the app may ask users to rate it in the app store: depends on what they have done, and on how often it has
// already asked.

/** The field of the record in which each event is counted. "addRestaurant" is not counted, but sets a flag. */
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

/** Something that a user has done, and that counts for the rules. */
export type ReviewEvent = keyof typeof COUNTERS | 'addRestaurant'

/** The initial record. Times are timestamps in milliseconds; 0 means never. */
const INITIAL_RECORD = {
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
  /** How often the app has asked in the current period, which starts at `firstPromptTime`. */
  reviewPromptShownCount: 0,
  firstPromptTime: 0,
  lastPromptTime: 0,
  /** When the app last opened the app store or requested the system's rating dialog. */
  lastReviewAttemptTime: 0,
  reviewAttemptCount: 0,
  guidePromptShownCount: 0,
}

/** What the user has done, and when the app has asked for a rating. Stored on this phone. */
export type ReviewPromptRecord = typeof INITIAL_RECORD & {
  deviceInfo?: { os: string; language: string; region: string; isGooglePlayDevice: boolean; lastUpdateTime: number }
}

/**
 * How often users must have started the app, and done any one of the other things counted here, before it asks.
 * `loadConfigFromServer` can replace these numbers.
 */
export const DEFAULT_REVIEW_RULES = {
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
  /** Minimum number of days between two prompts. */
  cooldownDays: 7,
}

/** Limits by app store. Phones without Google Play use Apple's, and all phones use Apple's two cooldown times. */
export const appleRules = {
  maxPromptsPerYear: 3,
  yearlyResetDays: 365,
  minCooldownDays: 7,
  reviewAttemptCooldownDays: 180,
}
export const googlePlayRules = {
  maxPromptsPerQuarter: 3,
  quarterlyResetDays: 90,
  minCooldownDays: 7,
  reviewAttemptCooldownDays: 180,
}

/** How often the app may ask within a number of days. */
export interface ReviewPromptLimit {
  prompts: number
  days: number
}
export const applePromptLimit: ReviewPromptLimit = {
  prompts: appleRules.maxPromptsPerYear,
  days: appleRules.yearlyResetDays,
}
export const googlePlayPromptLimit: ReviewPromptLimit = {
  prompts: googlePlayRules.maxPromptsPerQuarter,
  days: googlePlayRules.quarterlyResetDays,
}

const TIME_FIELDS = ['firstPromptTime', 'lastPromptTime', 'lastReviewAttemptTime'] as const

/**
 * Reads the stored record and adds missing fields. If the phone's clock was wrong, times may be in the future: they
 * become the current time.
 */
export function readReviewPromptRecord(stored: unknown, now: number): ReviewPromptRecord {
  const record: ReviewPromptRecord = {
    ...INITIAL_RECORD,
    ...(typeof stored === 'object' && (stored as ReviewPromptRecord)),
  }
  for (const time of TIME_FIELDS) record[time] = Math.min(record[time], now)
  return record
}

/** Counts an event in the record. Returns false if there is no such event. */
export function countReviewEvent(record: ReviewPromptRecord, event: string): boolean {
  if (event === 'addRestaurant') record.addRestaurantSuccess = true
  else if (Object.hasOwn(COUNTERS, event)) record[COUNTERS[event as keyof typeof COUNTERS]]++
  else return false
  return true
}

/** Returns conditions of which the user must meet one. The required number of launches is not among them. */
export function activityConditions(record: ReviewPromptRecord, rules: typeof DEFAULT_REVIEW_RULES) {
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

/** Returns the names of the conditions that are met. */
export const satisfiedActivities = (record: ReviewPromptRecord, rules: typeof DEFAULT_REVIEW_RULES) =>
  Object.entries(activityConditions(record, rules)).flatMap(([name, { satisfied }]) => (satisfied ? [name] : []))

/** Whether the user has used the app enough to be asked. Does not consider when they were last asked. */
export const isUserEngaged = (record: ReviewPromptRecord, rules: typeof DEFAULT_REVIEW_RULES) =>
  record.launchCount >= rules.minLaunchCount && satisfiedActivities(record, rules).length > 0

/** Returns how many days the app must wait before it asks again. */
export const getCooldownDays = (rules: typeof DEFAULT_REVIEW_RULES) =>
  Math.max(rules.cooldownDays, appleRules.minCooldownDays)

const isWithinDays = (days: number, time: number, now: number) => time > 0 && (now - time) / 86_400_000 < days

/** If the period of a limit has ended, starts counting anew. Returns whether it has ended. */
export function resetExpiredPeriod(record: ReviewPromptRecord, { days }: ReviewPromptLimit, now: number): boolean {
  const hasEnded = record.firstPromptTime > 0 && (now - record.firstPromptTime) / 86_400_000 > days
  if (hasEnded) Object.assign(record, { reviewPromptShownCount: 0, firstPromptTime: 0, lastPromptTime: 0 })
  return hasEnded
}

/** Whether all rules allow to ask the user now. */
export const canPromptForReview = (
  record: ReviewPromptRecord,
  rules: typeof DEFAULT_REVIEW_RULES,
  limit: ReviewPromptLimit | undefined,
  now: number,
) =>
  !(limit && record.reviewPromptShownCount >= limit.prompts) &&
  !isWithinDays(appleRules.reviewAttemptCooldownDays, record.lastReviewAttemptTime, now) &&
  !isWithinDays(getCooldownDays(rules), record.lastPromptTime, now) &&
  isUserEngaged(record, rules)
