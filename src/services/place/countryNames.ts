import { useLoad } from '@/utils/load/load'
import { loadCountryList } from './countryList'

/**
 * Returns a function that converts a country code to the country's name. It returns the code until the names have
 * loaded.
 */
export function useCountryNames() {
  const countries = useLoad(async () => ({ data: (await loadCountryList()) ?? [] }))
  return (code: string) => countries.data?.find(({ countryCode }) => countryCode === code)?.countryName ?? code
}
