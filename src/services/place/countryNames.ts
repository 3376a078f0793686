import { useLoad } from '@/utils/load/load'
import { loadCountryList } from './countryList'

/** Returns a function from country code to country name. It returns the code itself until the list has loaded. */
export function useCountryNames() {
  const countries = useLoad(async () => ({ data: (await loadCountryList()) ?? [] }))
  return (code: string) => countries.data?.find(({ countryCode }) => countryCode === code)?.countryName ?? code
}
