import { expect, test, vi } from 'vitest'
import { countrySchema } from '@/api/country'
import { getPosition, type Position } from '@/platform/position'
import { loadCountryList } from '@/services/place/countryList'
import { findPosition } from '@/services/place/position'
import { readRecord, writeRecord } from '@/utils/storage/cache'
import { loadingCountryList } from './defaultCountry'

vi.mock('@/platform/position')
vi.mock('@/services/place/countryList')

test('the nearest country becomes the default, unless the user selects another one while the phone is being located', async () => {
  const malaysia = { countryName: 'Malaysia', countryCode: 'MY', phoneCode: '60', flagUrl: '' }
  vi.mocked(loadCountryList).mockResolvedValue([malaysia])
  let locatePhone = (_: Position) => {}
  vi.mocked(getPosition).mockReturnValue(new Promise(resolve => (locatePhone = resolve)))
  void findPosition('here')

  const loading = loadingCountryList()
  writeRecord('DEFAULT_COUNTRY', { countryName: 'Germany', countryCode: 'DE', phoneCode: '49', flagUrl: '' })
  locatePhone({ latitude: 3.139, longitude: 101.687 })
  await loading
  expect(readRecord('DEFAULT_COUNTRY', countrySchema)?.phoneCode).toBe('49')
  await loadingCountryList()
  expect(readRecord('DEFAULT_COUNTRY', countrySchema)?.phoneCode).toBe('60')
})
