import { ensureBrowser, ensurePackages, run } from './setup.mjs'

ensurePackages()
process.env.CHROMIUM = await ensureBrowser()
const steps = {
  types: ['vue-tsc', '--noEmit'],
  lint: ['eslint', '.'],
  unit: ['vitest', 'run'],
  build: ['vite', 'build', '--logLevel', 'warn'],
  scenes: ['playwright', 'test'],
}
for (const [name, command] of Object.entries(steps)) {
  console.log(`\n== ${name}`)
  run('npx', command)
}
