import { useLoad } from '@/utils/load/load'
import { loadCountryList } from './countryList'

/**
 * Returns a function that converts a country code to the country's name. Until the names have loaded, it returns the
 * fallback.
 */
export function useCountryNames() {
  const countries = useLoad(async () => ({ data: (await loadCountryList()) ?? [] }))
  return (code: string, fallback = code) =>
    countries.data?.find(({ countryCode }) => countryCode === code)?.countryName ?? fallback
}
