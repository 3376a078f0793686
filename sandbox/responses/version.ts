/*
 * Answers the version check, for guests too, with one fixed release whose update is not forced.
 */
import { allowGuests, type Feature } from '../world'

const version: Feature = () => ({
  'GET public/version/check': allowGuests(() => ({
    latestVersionCode: 100600,
    latestVersion: '1.6.0',
    updateDescription: 'Find halal food faster: restaurants near you now open in half the time.',
    downloadUrl: 'https://www.tesmira.example/download',
    forceUpdate: false,
    officialWebsiteUrl: 'https://www.tesmira.example',
    releaseDate: '2026-11-20',
  })),
})

export default version
