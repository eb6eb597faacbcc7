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

/** As many as may be used, which in a container can be fewer than there are: Node does not see its quota. */
export function countProcessors(groups = '/sys/fs/cgroup') {
  const [quota, period] = (
    readLine(`${groups}/cpu.max`) ||
    ['quota', 'period'].map((name) => readLine(`${groups}/cpu/cpu.cfs_${name}_us`)).join(' ')
  ).split(' ')
  const granted = quota > 0 ? Math.max(1, Math.floor(quota / period)) : Infinity
  return Math.min(availableParallelism(), granted)
}

/** Tests wait more than they work, but each wants its share. */
export const workers = Math.ceil(countProcessors() * 0.75)

/** Whether there is room for several checks at a time. */
export const isRoomy = () =>
  countProcessors() >= 4 && Math.min(totalmem(), process.constrainedMemory() || Infinity) >= 8e9

/** Installs the packages when they are missing or older than the lock file. */
export function ensurePackages() {
  const installed = 'node_modules/.package-lock.json'
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  // On a tree in use only what has changed is touched.
  // Some packages name a newer Node than they need here.
  run('npm', [existsSync(installed) ? 'install' : 'ci', '--no-audit', '--no-fund', '--loglevel=error'])
  const now = new Date()
  utimesSync(installed, now, now)
}

const onPath = (name) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, name))
    .find((file) => existsSync(file))

/** Without windows it needs half the time. */
const slimBrowser = 'chromium-headless-shell'
export const findBrowser = () =>
  process.env.CHROMIUM ??
  [slimBrowser, 'chromium', 'chromium-browser', 'google-chrome'].map(onPath).find(Boolean)

/** The scenes need a Chromium and, to look as they do to users, Chinese fonts. Returns the browser's path. */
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
