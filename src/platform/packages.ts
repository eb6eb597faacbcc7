/**
 * Installs updates of the app. In a browser there is nothing to install, so the update is only simulated: the new
 * version number is stored and the page reloads.
 */
import type { LocalFile } from './local-file'
import { getStorage, setStorage } from './storage'
import { restartApp } from './system'
import { native } from './runtime'

const loadPhoneUpdates = () => import('./app-updates-phone')
const simulatedVersionKey = 'played_version'

/** The version number of the last simulated update. Always empty on phones. */
export const installedVersion = (): string => (native ? '' : getStorage(simulatedVersionKey))

function simulateInstall(version: string) {
  setStorage(simulatedVersionKey, version)
  restartApp()
}

/**
 * Unpacks an update of the app's web files into a folder of its own. Resolves with a function that restarts the app
 * with the update.
 */
export async function unpackResources(file: LocalFile, version: string): Promise<() => Promise<void>> {
  if (native) return (await loadPhoneUpdates()).unpackUpdate(file)
  return async () => simulateInstall(version)
}

/** Opens an Android installer if it belongs to this app. Android then asks the user and installs it. */
export async function openInstaller(file: LocalFile, version: string) {
  if (native) return (await loadPhoneUpdates()).openInstaller(file)
  simulateInstall(version)
}
