import type { Feature } from '../world'

const survey: Feature = world => ({
  'GET survey/completed': ({ uid }) => world.person(uid)?.record.isComplete === true,
})

export default survey
