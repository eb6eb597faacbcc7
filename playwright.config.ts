import { defineConfig } from '@playwright/test'
import { findBrowser } from './scripts/setup.mjs'

export default defineConfig({
  testDir: 'tests',
  outputDir: `.cache/scenes/${process.env.OUT_DIR ?? 'dist'}`,
  fullyParallel: true,
  // They wait more than they work.
  workers: '75%',
  timeout: 30_000,
  expect: { timeout: 7_000 },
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
