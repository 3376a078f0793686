import { defineConfig } from '@playwright/test'
import { installedChromium } from './scripts/setup.mjs'

export default defineConfig({
  testDir: 'journeys',
  testMatch: '**/*.journey.ts',
  outputDir: '.cache/journeys',
  fullyParallel: true,
  workers: '100%',
  retries: 1,
  // `npm test` on a developer's machine only lists flaky tests
  failOnFlakyTests: Boolean(process.env.CI),
  timeout: 60_000,
  expect: { timeout: 12_000 },
  // `npm test` sets this variable to read the results
  reporter: process.env.PLAYWRIGHT_JSON_OUTPUT_NAME ? [['list'], ['json']] : 'list',
  use: {
    testIdAttribute: 'data-test',
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    isMobile: true,
    locale: 'en-MY',
    timezoneId: 'Asia/Kuala_Lumpur',
    // without a position, the Home tab asks for a city
    permissions: ['geolocation'],
    geolocation: { latitude: 3.139, longitude: 101.687 },
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: installedChromium(),
      args: ['--disable-background-networking', '--disable-component-update', '--disable-quic', '--disable-sync'],
    },
  },
})
