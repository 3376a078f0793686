import { expect, test } from 'vitest'
import { getUpdateUrl } from './appUpdate'

const release = { downloadUrl: 'https://store.example', officialWebsiteUrl: 'https://site.example' }

test.each([
  ['android', 'office_android', release.officialWebsiteUrl],
  ['android', 'google_play', release.downloadUrl],
  ['ios', 'office_android', release.downloadUrl],
  ['h5', 'office_android', ''],
])('on %s, the update URL of an app from %s is "%s"', (platform, source, url) =>
  expect(getUpdateUrl(release, platform, source)).toBe(url),
)
