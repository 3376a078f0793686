import { expect, test, vi } from 'vitest'
import { countrySchema } from '@/api/country'
import { send } from '@/platform/http'
import { getPosition, type Position } from '@/platform/position'
import { loadCountryList } from '@/services/place/countryList'
import { findPosition } from '@/services/place/position'
import { readRecord, writeRecord } from '@/utils/storage/cache'
import { loadingCountryList } from './defaultCountry'

vi.mock('@/platform/position')
vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn() }))

test('the nearest country becomes the default, unless the user selects another one while the phone is being located', async () => {
  const [germany, malaysia] = ['49', '60'].map(phoneCode => ({
    countryName: '',
    countryCode: '',
    phoneCode,
    flagUrl: '',
  }))
  vi.mocked(send).mockImplementation(async ({ url }) => ({
    status: 200,
    body: { code: 200, data: url.includes('latitude=3.139') ? [malaysia, germany] : [germany, malaysia] },
  }))
  let locatePhone = (_: Position) => {}
  vi.mocked(getPosition).mockReturnValue(new Promise(resolve => (locatePhone = resolve)))
  void findPosition('here')

  // another page needs the countries earlier, when the server cannot know which one is the nearest
  await loadCountryList()
  const loading = loadingCountryList()
  writeRecord('DEFAULT_COUNTRY', germany!)
  locatePhone({ latitude: 3.139, longitude: 101.687 })
  await loading
  expect(readRecord('DEFAULT_COUNTRY', countrySchema)?.phoneCode).toBe('49')
  await loadingCountryList()
  expect(readRecord('DEFAULT_COUNTRY', countrySchema)?.phoneCode).toBe('60')

  // after a flight
  vi.mocked(getPosition).mockResolvedValue({ latitude: 52.52, longitude: 13.405 })
  await findPosition('here')
  await loadingCountryList()
  expect(readRecord('DEFAULT_COUNTRY', countrySchema)?.phoneCode).toBe('49')
})
