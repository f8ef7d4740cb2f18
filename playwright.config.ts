import { defineConfig } from '@playwright/test'

/** Chromium uses only the last `--disable-features`, so this list repeats what Playwright disables itself. */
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
  // These start further processes or pages of the browser for every test.
  'InitialWebUI',
  'PreloadTopChromeWebUI',
  'RenderDocument',
  'SpareRendererForSitePerProcess',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'WebUIOmniboxPopup',
  'WebUIReloadButton',
]

// Browser, stand-in and tests share one time zone, in which it is now between 3 and 15 o'clock: no run crosses
// midnight.
const timezoneId = new Date().getUTCHours() < 12 ? 'Europe/Moscow' : 'Pacific/Gambier'
process.env.TZ = timezoneId

export default defineConfig({
  testDir: '.',
  testMatch: ['tests/**/*.spec.ts', 'tests/**/*.test.ts', 'src/**/*.test.ts', 'server/**/*.test.ts'],
  fullyParallel: true,
  workers: 4,
  timeout: 45_000,
  expect: { timeout: 10_000 },
  // A loaded machine may exceed any limit, so a failed test gets a second try.
  retries: 1,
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
