import type { Feature } from '../world'

const user: Feature = world => ({
  'GET user': ({ uid }) => world.person(uid)?.record,
  'POST user/language': () => null,
})

export default user
