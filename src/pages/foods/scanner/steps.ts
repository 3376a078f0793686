import type { TextKey } from '@/locale/english'
import { wait } from '@/utils/screen/wait'

/** Texts shown while the server analyses a package, because it reports no progress. Times are in milliseconds. */
const STEPS: { takes: number; until: number; texts: TextKey[] }[] = [
  { takes: 4500, until: 18, texts: ['scanner.analyzingText', 'scanner.detectingTextRegion', 'scanner.extractingKeywords'] },
  { takes: 5200, until: 40, texts: ['scanner.comparingDatabase', 'scanner.matchingBrand', 'scanner.gettingCertification'] },
  { takes: 5800, until: 65, texts: ['scanner.analyzingIngredients', 'scanner.checkingSuspicious', 'scanner.assessingRisk'] },
  { takes: 4800, until: 85, texts: ['scanner.analyzingHalalCompliance', 'scanner.checkingProhibited', 'scanner.calculatingScore'] },
  { takes: 3500, until: 98, texts: ['scanner.generatingReport', 'scanner.calculatingConfidence'] },
]

/** Duration of each remaining text once the response has arrived. */
const REMAINING_STEP_MS = 50
/** Maximum deviation of the total duration before the next step compensates for it. */
const MAX_DEVIATION_MS = 3000

export interface Step {
  text?: TextKey
  /** Percent. */
  progress: number
}

/** Returns the texts with randomised durations and the progress that each reaches. */
export function timetable(random = Math.random) {
  const between = (low: number, high: number) => low + random() * (high - low)
  let deviation = 0
  return STEPS.flatMap(({ takes, until, texts }, at) => {
    let offset = between(1000, 2000) * (random() > 0.5 ? 1 : -1)
    deviation += offset
    if (Math.abs(deviation) > MAX_DEVIATION_MS && at < STEPS.length - 1) {
      offset *= deviation > 0 ? 0.7 : 1.3
      deviation /= 2
    }
    const time = Math.max(500, takes + offset) / texts.length
    const from = STEPS[at - 1]?.until ?? 0
    return texts.map((text, index) => ({ text, ms: Math.max(300, time + between(-200, 200)), reaches: from + ((index + 1) * (until - from)) / texts.length }))
  })
}

/** Shows the steps while `work` is pending. The last step waits for it; once it has resolved, the rest are shown quickly. */
export async function showSteps<T>(work: Promise<T>, show: (step: Step) => void, signal: AbortSignal) {
  let hasAnswer = false
  const answered = work.then(() => void (hasAnswer = true))
  let progress = 0
  for (const { text, ms, reaches } of timetable()) {
    show({ text, progress })
    await (hasAnswer ? wait(REMAINING_STEP_MS) : Promise.race([answered, wait(ms)]))
    signal.throwIfAborted()
    progress = reaches
  }
  show({ text: 'scanner.calculatingConfidence', progress })
  return work
}
