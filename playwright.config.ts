import { defineConfig } from '@playwright/test'

export default defineConfig({
  testDir: '.',
  testMatch: ['tests/**/*.spec.ts', 'tests/**/*.test.ts', 'src/**/*.test.ts', 'server/**/*.test.ts'],
  fullyParallel: true,
  workers: 4,
  timeout: 45_000,
  expect: { timeout: 10_000 },
  // A loaded machine may be slower than any limit; what fails twice is broken.
  retries: process.env.CI ? 1 : 0,
  reporter: process.env.CI
    ? [['line'], ['./scripts/closing-line.mjs']]
    : [['list'], ['./scripts/closing-line.mjs']],
  use: {
    viewport: { width: 1280, height: 800 },
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      executablePath: process.env.KORVIM_CHROMIUM,
      args: [
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        '--disable-quic',
      ],
    },
  },
})
