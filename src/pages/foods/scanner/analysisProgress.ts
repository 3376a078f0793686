import type { TextKey } from '@/locale/english'
import { wait } from '@/utils/screen/wait'

/** Simulated progress of a package analysis, because the server reports none. Each phase ends at `endPercent`. */
const PHASES: { durationMs: number; endPercent: number; texts: TextKey[] }[] = [
  {
    durationMs: 4500,
    endPercent: 18,
    texts: ['scanner.analyzingText', 'scanner.detectingTextRegion', 'scanner.extractingKeywords'],
  },
  {
    durationMs: 5200,
    endPercent: 40,
    texts: ['scanner.comparingDatabase', 'scanner.matchingBrand', 'scanner.gettingCertification'],
  },
  {
    durationMs: 5800,
    endPercent: 65,
    texts: ['scanner.analyzingIngredients', 'scanner.checkingSuspicious', 'scanner.assessingRisk'],
  },
  {
    durationMs: 4800,
    endPercent: 85,
    texts: ['scanner.analyzingHalalCompliance', 'scanner.checkingProhibited', 'scanner.calculatingScore'],
  },
  { durationMs: 3500, endPercent: 98, texts: ['scanner.generatingReport', 'scanner.calculatingConfidence'] },
]

/** Duration of each remaining step once the response has arrived. */
const REMAINING_STEP_MS = 50
/**
 * If the phases together become longer or shorter than planned by more than this, the random offset of the current
 * phase is scaled.
 */
const MAX_DEVIATION_MS = 3000

export interface AnalysisProgress {
  text?: TextKey
  percent: number
}

/** Returns one step for each text, with a random duration so that the progress looks real. */
export function createProgressSteps(random = Math.random) {
  const randomBetween = (min: number, max: number) => min + random() * (max - min)
  let deviation = 0
  return PHASES.flatMap(({ durationMs, endPercent, texts }, phaseIndex) => {
    let offset = randomBetween(1000, 2000) * (random() > 0.5 ? 1 : -1)
    deviation += offset
    if (Math.abs(deviation) > MAX_DEVIATION_MS && phaseIndex < PHASES.length - 1) {
      offset *= deviation > 0 ? 0.7 : 1.3
      deviation /= 2
    }
    const stepDuration = Math.max(500, durationMs + offset) / texts.length
    const startPercent = PHASES[phaseIndex - 1]?.endPercent ?? 0
    return texts.map((text, index) => ({
      text,
      durationMs: Math.max(300, stepDuration + randomBetween(-200, 200)),
      endPercent: startPercent + ((index + 1) * (endPercent - startPercent)) / texts.length,
    }))
  })
}

/**
 * Calls `onProgress` with simulated progress until `analysis` resolves, and returns its result. If the analysis is
 * faster, the remaining steps are shown quickly; if it is slower, the last step lasts until its end.
 */
export async function showAnalysisProgress<T>(
  analysis: Promise<T>,
  onProgress: (progress: AnalysisProgress) => void,
  signal: AbortSignal,
) {
  let hasResult = false
  const resultReceived = analysis.then(() => void (hasResult = true))
  let percent = 0
  for (const { text, durationMs, endPercent } of createProgressSteps()) {
    onProgress({ text, percent })
    await (hasResult ? wait(REMAINING_STEP_MS) : Promise.race([resultReceived, wait(durationMs)]))
    signal.throwIfAborted()
    percent = endPercent
  }
  onProgress({ text: 'scanner.calculatingConfidence', percent })
  return analysis
}
