import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { ensureBrowser, ensurePackages, isRoomy } from './setup.mjs'

/**
 * Runs a command and resolves with whether it succeeded. Its output is printed at the end, because several commands
 * may run at the same time.
 */
const check = ([name, command]) =>
  new Promise((resolve) => {
    const output = []
    const { stdout, stderr } = spawn('npx', command, { shell: process.platform === 'win32' }).on(
      'close',
      (status) => {
        console.log(`\n== ${name}\n${Buffer.concat(output)}`)
        resolve(status === 0)
      },
    )
    for (const stream of [stdout, stderr]) stream.on('data', (piece) => output.push(piece))
  })

ensurePackages()
process.env.CHROMIUM = await ensureBrowser()
const checks = {
  types: ['vue-tsc', '--noEmit'],
  unit: ['vitest', 'run'],
  build: ['vite', 'build', '--logLevel', 'warn'],
  lint: ['eslint', '.'],
}
const passed = []
for (const one of Object.entries(checks)) {
  passed.push(check(one))
  if (!isRoomy()) await passed.at(-1)
}
// ESLint takes longest but uses only one processor. On a large machine the browser tests start before it has
// finished.
const lint = isRoomy() && passed.pop()
if ((await Promise.all(passed)).includes(false)) process.exit(1)

console.log('\n== scenes')
const scenes = spawn('npx', ['playwright', 'test'], { stdio: 'inherit', shell: process.platform === 'win32' })
const [status] = await once(scenes, 'close')
if (status !== 0 || (lint && !(await lint))) process.exit(1)
