import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, statSync, utimesSync } from 'node:fs'
import { availableParallelism, totalmem } from 'node:os'
import { delimiter, join } from 'node:path'

export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    ...options,
  })
  if (status !== 0) throw new Error(`${command} ${args.join(' ')} ended with ${status}`)
}

const readLine = (file) => (existsSync(file) ? readFileSync(file, 'utf8').trim() : '')

/**
 * Returns the number of processors that this process may use. A container can be limited to fewer than the machine
 * has, and Node does not know about that limit.
 */
export function countProcessors(groups = '/sys/fs/cgroup') {
  const [quota, period] = (
    readLine(`${groups}/cpu.max`) ||
    ['quota', 'period'].map((name) => readLine(`${groups}/cpu/cpu.cfs_${name}_us`)).join(' ')
  ).split(' ')
  const granted = quota > 0 ? Math.max(1, Math.floor(quota / period)) : Infinity
  return Math.min(availableParallelism(), granted)
}

/** The number of tests that run at the same time. With one for each processor, tests would slow each other down. */
export const workers = Math.ceil(countProcessors() * 0.75)

/** Whether the machine has enough processors and memory to run several checks at the same time. */
export const isRoomy = () =>
  countProcessors() >= 4 && Math.min(totalmem(), process.constrainedMemory() || Infinity) >= 8e9

/** Installs the npm packages if they are missing or older than the lock file. */
export function ensurePackages() {
  const installed = 'node_modules/.package-lock.json'
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  // A running dev server may be using the installed packages. `npm ci` would delete them all first, while `npm
  // install` only replaces outdated ones.
  // Warnings are hidden: some packages ask for a newer version of Node than they need here.
  run('npm', [existsSync(installed) ? 'install' : 'ci', '--no-audit', '--no-fund', '--loglevel=error'])
  const now = new Date()
  utimesSync(installed, now, now)
}

const onPath = (name) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, name))
    .find((file) => existsSync(file))

/** A Chromium that cannot open windows. The browser tests take half as long in it. */
const slimBrowser = 'chromium-headless-shell'
export const findBrowser = () =>
  process.env.CHROMIUM ??
  [slimBrowser, 'chromium', 'chromium-browser', 'google-chrome'].map(onPath).find(Boolean)

/**
 * Returns the path of a Chromium for the browser tests. If there is none, installs one: with `apt-get`, together with
 * Chinese fonts, or else with Playwright.
 */
export async function ensureBrowser() {
  const found = findBrowser()
  if (found) return found
  if (onPath('apt-get') && process.getuid?.() === 0) {
    run('apt-get', ['update', '-qq'])
    const fonts = ['fonts-noto-cjk', 'fonts-noto-color-emoji']
    const offered = spawnSync('apt-cache', ['show', slimBrowser]).status === 0
    run('apt-get', ['install', '-y', '-qq', offered ? slimBrowser : 'chromium', ...fonts])
    return findBrowser()
  }
  run('npx', ['playwright', 'install', 'chromium'])
  const { chromium } = await import('@playwright/test')
  return chromium.executablePath()
}
