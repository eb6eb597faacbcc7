/** Prints the figures that the app is held to. Each is measured in a real browser against the built app. */
import { ensureBrowser, ensurePackages } from './setup.mjs'

ensurePackages()
process.env.CHROMIUM = await ensureBrowser()
const { runBench } = await import('./bench/run.mjs')
process.exitCode = (await runBench(process.argv.slice(2))) ? 0 : 1
