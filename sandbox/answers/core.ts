import { countriesIn } from '../countries'
import { open, type Feature } from '../world'

const core: Feature = () => ({
  'GET public/country/list': open(({ language }) => countriesIn(language)),
})

export default core
