import { defineConfig } from '@playwright/test'
import { findBrowser, workers } from './scripts/setup.mjs'

export default defineConfig({
  testDir: 'tests',
  outputDir: `.cache/scenes/${process.env.OUT_DIR ?? 'dist'}`,
  fullyParallel: true,
  workers,
  // Only failing tests take as long as these limits. They are generous, so that a slow machine can finish each test.
  timeout: 90_000,
  expect: { timeout: 20_000 },
  // A test that passes only at the second attempt is reported as flaky. That is a fault and has to be fixed.
  retries: 1,
  reporter: 'list',
  use: {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // Keeps animations on, as on most phones. But pages, sheets and dialogs ignore taps while they appear or
    // disappear, so `tests/animations.ts` ends their animations before each action of a test.
    contextOptions: { reducedMotion: 'no-preference' },
    // Records only the second attempt of a failed test. A trace of every test would make all tests slower by 8 %.
    trace: 'on-first-retry',
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: findBrowser() },
  },
})
