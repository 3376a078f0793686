/*
 * Keeps survey answers per user in memory, step by step, and marks the user's record as complete
 * at the end. The final step reads no answers; it sets just the flag that `survey/completed`
 * reports.
 */
import { refuse } from '../protocol'
import { open, type Feature } from '../world'

const survey: Feature = world => {
  /** By user and step; kept after signing out. */
  const drafts = new Map<number, Record<string, unknown>>()
  // `set` returns the map, so a first visit creates and returns the same object that later answers
  // are written to.
  const draftOf = (uid = 0) => drafts.get(uid) ?? drafts.set(uid, {}).get(uid)!

  return {
    'GET survey/completed': ({ uid }) => world.person(uid)?.record.isComplete === true,
    'GET survey/draft': ({ uid }) => ({ answers: draftOf(uid) }),
    'POST survey/partial': ({ uid, body: { stepKey, answer } }) => {
      if (typeof stepKey !== 'string' || !Array.isArray(answer)) refuse('No answer to a step')
      draftOf(uid)[stepKey] = answer
      return { sessionId: `survey-${uid}` }
    },
    'POST survey/final': ({ uid }) => {
      const record = world.person(uid)?.record
      if (record) record.isComplete = true
    },
    'POST survey/questionnaire': open(({ body }) => {
      if (!body.questionnaireType) refuse('No answers arrived')
      world.say(`A ${body.questionnaireType} answered the questionnaire`)
    }),
    'POST survey/visit': open(() => null),
  }
}

export default survey
