import { CacheKeys } from '@/config/stored'
import { loadCountryList } from '@/services/place/countryList'
import { waitForPosition } from '@/services/place/position'
import { storage, writeRecord } from '@/utils/storage/cache'

/**
 * Called when the Home tab has loaded, and when the network returns. Makes the nearest country the default for calling
 * codes, in place of the one that the user last selected in a list of calling codes.
 */
export async function loadingCountryList() {
  const previousDefault = storage.getItem(CacheKeys.DEFAULT_COUNTRY)
  // the server needs the position to put the nearest country first
  await waitForPosition()
  const [nearestCountry] = (await loadCountryList()) ?? []
  // locating the phone may take long enough for the user to select another country meanwhile
  if (nearestCountry && storage.getItem(CacheKeys.DEFAULT_COUNTRY) === previousDefault)
    writeRecord(CacheKeys.DEFAULT_COUNTRY, nearestCountry)
}
