import {
  activityConditions,
  applePromptLimit,
  appleRules,
  countReviewEvent,
  googlePlayRules,
  isUserEngaged,
  getCooldownDays,
  satisfiedActivities,
  type DEFAULT_REVIEW_RULES,
  type ReviewPromptRecord,
} from './reviewRules'

type Rules = typeof DEFAULT_REVIEW_RULES

const getConditionFlags = (record: ReviewPromptRecord, rules: Rules) =>
  Object.fromEntries(
    Object.entries(activityConditions(record, rules)).map(([name, { satisfied }]) => [name, satisfied]),
  )

/** Returns the stored record, the current rules, and whether they allow to ask for a rating. */
export function buildDebugInfo(
  record: ReviewPromptRecord,
  config: Rules & { reportUrl: string },
  shouldPromptResult: boolean,
) {
  const { guidePromptShownCount: _shown, deviceInfo = {}, ...data } = record
  const { reportUrl: _url, ...rules } = config
  return {
    data: { ...data, deviceInfo },
    config: rules,
    appleRules,
    googlePlayRules,
    shouldPromptResult,
    conditions: {
      launchCondition: record.launchCount >= rules.minLaunchCount,
      activityConditions: getConditionFlags(record, rules),
    },
  }
}

/**
 * Returns which conditions for asking are met and by how much, how long the app waits between two prompts, and how many
 * it may still show.
 */
export function buildStatusReport(record: ReviewPromptRecord, rules: Rules) {
  const { launchCount: current, reviewPromptShownCount: promptCount, lastPromptTime, lastReviewAttemptTime } = record
  const required = rules.minLaunchCount
  const max = applePromptLimit.prompts
  const satisfied = satisfiedActivities(record, rules)
  const defaultThresholds = { minClickRestaurant: 1, minClickTravelProduct: 1, minLikeCount: 2 }
  const highThresholds = (Object.keys(defaultThresholds) as (keyof typeof defaultThresholds)[]).filter(
    name => rules[name] > defaultThresholds[name],
  )
  if (highThresholds.length) console.log('[reviewPrompt] These thresholds may keep the prompt away:', highThresholds)
  return {
    launchCondition: { satisfied: current >= required, current, required, missing: Math.max(0, required - current) },
    activityConditions: activityConditions(record, rules),
    satisfiedActivities: satisfied,
    anyActivityCondition: satisfied.length > 0,
    shouldTrigger: isUserEngaged(record, rules),
    coolingInfo: {
      lastPromptTime,
      lastReviewAttemptTime,
      effectiveCooldown: getCooldownDays(rules),
      reviewAttemptCooldownDays: appleRules.reviewAttemptCooldownDays,
    },
    annualLimit: { current: promptCount, max, remaining: Math.max(0, max - promptCount) },
  }
}

/** Returns which conditions would be met after these events. Changes `testData`. */
export function simulateEvents(testData: ReviewPromptRecord, rules: Rules, events: string[]) {
  events.forEach(event => countReviewEvent(testData, event))
  return {
    shouldTrigger: isUserEngaged(testData, rules),
    launchCondition: testData.launchCount >= rules.minLaunchCount,
    activityChecks: getConditionFlags(testData, rules),
    testData,
  }
}
