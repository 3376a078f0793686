import { expect, test } from 'vitest'
import { updateAddress } from './update'

const release = { downloadUrl: 'https://store.example', officialWebsiteUrl: 'https://site.example' }

test.each([
  ['android', 'office_android', release.officialWebsiteUrl],
  ['android', 'google_play', release.downloadUrl],
  ['ios', 'office_android', release.downloadUrl],
  ['h5', 'office_android', ''],
])('on %s an app from %s is renewed at "%s"', (platform, source, address) => expect(updateAddress(release, platform, source)).toBe(address))
