import { spawn } from 'node:child_process'
import { ensureBrowser, ensurePackages, isRoomy, run } from './setup.mjs'

/** Resolves with whether it went well, and prints it in one piece: several may run at a time. */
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
  lint: ['eslint', '.'],
  unit: ['vitest', 'run'],
  build: ['vite', 'build', '--logLevel', 'warn'],
}
const passed = []
for (const one of Object.entries(checks)) {
  passed.push(check(one))
  if (!isRoomy()) await passed.at(-1)
}
if ((await Promise.all(passed)).includes(false)) process.exit(1)

console.log('\n== scenes')
run('npx', ['playwright', 'test'])
