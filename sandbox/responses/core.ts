/*
 * Lists the countries in the caller's language, together with the country detected from the call.
 */
import { getCountries, detectCountry } from '../countries'
import { allowGuests, type Feature } from '../world'

const core: Feature = () => ({
  'GET public/country/list': allowGuests(call => getCountries(call.language, detectCountry(call))),
})

export default core
