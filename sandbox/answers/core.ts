import { open, type Feature } from '../world'

const core: Feature = () => ({
  'GET public/country/list': open(() => []),
})

export default core
