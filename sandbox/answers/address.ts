import { pageOf, type Feature } from '../world'

const address: Feature = world => ({
  'GET address/list': call => pageOf(world.addresses.filter(({ uid }) => uid === call.uid), call),
})

export default address
