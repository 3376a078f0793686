import {
  activityConditions,
  applePromptLimit,
  appleRules,
  countEvent,
  googlePlayRules,
  isEngaged,
  getCooldownDays,
  satisfiedActivities,
  type DEFAULT_RULES,
  type PromptRecord,
} from './reviewRules'

type Rules = typeof DEFAULT_RULES

const getConditionFlags = (record: PromptRecord, rules: Rules) =>
  Object.fromEntries(Object.entries(activityConditions(record, rules)).map(([name, { satisfied }]) => [name, satisfied]))

/** Returns the record, the current rules and their result. */
export function buildDebugInfo(record: PromptRecord, config: Rules & { reportUrl: string }, shouldPromptResult: boolean) {
  const { guidePromptShownCount: _shown, deviceInfo = {}, ...data } = record
  const { reportUrl: _url, ...rules } = config
  return {
    data: { ...data, deviceInfo },
    config: rules,
    appleRules,
    googlePlayRules,
    shouldPromptResult,
    conditions: { launchCondition: record.launchCount >= rules.minLaunchCount, activityConditions: getConditionFlags(record, rules) },
  }
}

/** Returns all conditions with their counts and thresholds, the cooldowns and the prompt limit. */
export function buildStatusReport(record: PromptRecord, rules: Rules) {
  const { launchCount: current, reviewPromptShownCount: shown, lastPromptTime, lastReviewAttemptTime } = record
  const required = rules.minLaunchCount
  const max = applePromptLimit.prompts
  const satisfied = satisfiedActivities(record, rules)
  const usual = { minClickRestaurant: 1, minClickTravelProduct: 1, minLikeCount: 2 }
  const high = (Object.keys(usual) as (keyof typeof usual)[]).filter(name => rules[name] > usual[name])
  if (high.length) console.log('[reviewPrompt] These thresholds may keep the prompt away:', high)
  return {
    launchCondition: { satisfied: current >= required, current, required, missing: Math.max(0, required - current) },
    activityConditions: activityConditions(record, rules),
    satisfiedActivities: satisfied,
    anyActivityCondition: satisfied.length > 0,
    shouldTrigger: isEngaged(record, rules),
    coolingInfo: {
      lastPromptTime,
      lastReviewAttemptTime,
      effectiveCooldown: getCooldownDays(rules),
      reviewAttemptCooldownDays: appleRules.reviewAttemptCooldownDays,
    },
    annualLimit: { current: shown, max, remaining: Math.max(0, max - shown) },
  }
}

/** Adds the events to `testData` and returns which conditions would be met. */
export function simulateEvents(testData: PromptRecord, rules: Rules, events: string[]) {
  events.forEach(event => countEvent(testData, event))
  return {
    shouldTrigger: isEngaged(testData, rules),
    launchCondition: testData.launchCount >= rules.minLaunchCount,
    activityChecks: getConditionFlags(testData, rules),
    testData,
  }
}
