/*
 * Keeps the survey answers of each user in memory, one step at a time, and hands them back as a
 * draft. The final request sets `isComplete` on the person's record, which `GET survey/completed`
 * reads; it leaves the draft as it is.
 */
import { refuse } from '../protocol'
import { allowGuests, type Feature } from '../world'

const survey: Feature = world => {
  /** The stored answers of each user, by step. */
  const drafts = new Map<number, Record<string, unknown>>()
  // The first access stores an empty object, so answers written to the result stay in the map.
  const getDraft = (uid = 0) => drafts.get(uid) ?? drafts.set(uid, {}).get(uid)!

  return {
    'GET survey/completed': ({ uid }) => world.person(uid)?.record.isComplete === true,
    'GET survey/draft': ({ uid }) => ({ answers: getDraft(uid) }),
    'POST survey/partial': ({ uid, body: { stepKey, answer } }) => {
      if (typeof stepKey !== 'string' || !Array.isArray(answer)) refuse('No answer to a step')
      // A second answer to the same step replaces the first.
      getDraft(uid)[stepKey] = answer
      return { sessionId: `survey-${uid}` }
    },
    'POST survey/final': ({ uid }) => {
      const record = world.person(uid)?.record
      if (record) record.isComplete = true
    },
    'POST survey/questionnaire': allowGuests(({ body }) => {
      if (!body.questionnaireType) refuse('No answers arrived')
      world.log(`A ${body.questionnaireType} answered the questionnaire`)
    }),
    'POST survey/visit': allowGuests(() => null),
  }
}

export default survey
