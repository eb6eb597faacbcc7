import { spawnSync } from 'node:child_process'
import { existsSync, statSync, utimesSync } from 'node:fs'
import { delimiter, join } from 'node:path'

export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    ...options,
  })
  if (status !== 0) throw new Error(`${command} ${args.join(' ')} ended with ${status}`)
}

/** Installs the packages when they are missing or older than the lock file. */
export function ensurePackages() {
  const installed = 'node_modules/.package-lock.json'
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  // On a tree in use only what has changed is touched.
  run('npm', [existsSync(installed) ? 'install' : 'ci', '--no-audit', '--no-fund'])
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
