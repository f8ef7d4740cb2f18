import { defineConfig } from '@playwright/test'

/** Chromium reads only the last such list, so this one repeats what Playwright switches off itself. */
const unusedFeatures = [
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'ThirdPartyStoragePartitioning',
  'Translate',
  // Each of these starts a process or a page of the browser's own for every test.
  'InitialWebUI',
  'PreloadTopChromeWebUI',
  'RenderDocument',
  'SpareRendererForSitePerProcess',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'WebUIOmniboxPopup',
  'WebUIReloadButton',
]

// Browser, stand-in and tests agree on what day it is, and no run crosses midnight: here it is between 3 and 15 o'clock.
const timezoneId = new Date().getUTCHours() < 12 ? 'Europe/Moscow' : 'Pacific/Gambier'
process.env.TZ = timezoneId

export default defineConfig({
  testDir: '.',
  testMatch: ['tests/**/*.spec.ts', 'tests/**/*.test.ts', 'src/**/*.test.ts', 'server/**/*.test.ts'],
  fullyParallel: true,
  workers: 4,
  timeout: 45_000,
  expect: { timeout: 10_000 },
  // A loaded machine may be slower than any limit; what fails twice is broken.
  retries: process.env.CI ? 1 : 0,
  forbidOnly: Boolean(process.env.CI),
  reporter: process.env.CI
    ? [['line'], ['./scripts/closing-line.mjs']]
    : [['list'], ['./scripts/closing-line.mjs']],
  use: {
    viewport: { width: 1280, height: 800 },
    locale: 'ru-RU',
    timezoneId,
    trace: 'on-first-retry',
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      executablePath: process.env.KORVIM_CHROMIUM || undefined,
      args: [
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        '--disable-quic',
        '--disable-gpu',
        '--disable-software-rasterizer',
        `--disable-features=${unusedFeatures.join(',')}`,
      ],
    },
  },
})
