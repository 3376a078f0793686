/*
 * Lists countries in the caller's language, based on the country found for the call.
 */
import { countriesIn, countryOf } from '../countries'
import { open, type Feature } from '../world'

const core: Feature = () => ({
  'GET public/country/list': open(call => countriesIn(call.language, countryOf(call))),
})

export default core
