import { useLoad } from '@/utils/load/load'
import { loadCountryList } from './countryList'

/** Names the countries that records know by their codes; a code stands for itself until the list is there. */
export function useCountryNames() {
  const countries = useLoad(async () => ({ data: (await loadCountryList()) ?? [] }))
  return (code: string) => countries.data?.find(({ countryCode }) => countryCode === code)?.countryName ?? code
}
