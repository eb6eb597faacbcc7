import { defineConfig } from '@playwright/test'
import { findBrowser, workers } from './scripts/setup.mjs'

export default defineConfig({
  testDir: 'tests',
  outputDir: `.cache/scenes/${process.env.OUT_DIR ?? 'dist'}`,
  fullyParallel: true,
  workers,
  // Only what fails takes as long, and a slow machine may.
  timeout: 90_000,
  expect: { timeout: 20_000 },
  // What passes only then is listed as flaky: a fault to be mended.
  retries: 1,
  reporter: 'list',
  use: {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // As nearly all users see it: taps that get lost do so while something moves.
    contextOptions: { reducedMotion: 'no-preference' },
    // Pictures for a trace of every scene take as much time as the scenes.
    trace: { mode: 'retain-on-failure', screenshots: false, sources: false },
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: findBrowser() },
  },
})
