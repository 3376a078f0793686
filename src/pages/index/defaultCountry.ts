import { CacheKeys } from '@/config/stored'
import { loadCountryList } from '@/services/place/countryList'
import { writeRecord } from '@/utils/storage/cache'

/** Stores the nearest country, whose calling code is preselected in phone number fields. It replaces the last selected one. */
export async function loadingCountryList() {
  const [nearestCountry] = (await loadCountryList()) ?? []
  if (nearestCountry) writeRecord(CacheKeys.DEFAULT_COUNTRY, nearestCountry)
}
