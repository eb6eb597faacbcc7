/**
 * Measures the speed, size and memory use of the built app in a real browser, and compares the results with their
 * limits.
 */
import { ensureBrowser, ensurePackages } from './setup.mjs'

ensurePackages()
process.env.CHROMIUM = await ensureBrowser()
const { runBench } = await import('./bench/run.mjs')
process.exitCode = (await runBench(process.argv.slice(2))) ? 0 : 1
