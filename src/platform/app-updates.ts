/**
 * Installs updates of the app. In a browser there is nothing to install, so the update is only simulated: the new
 * version number is stored and the page reloads.
 */
import type { LocalFile } from './local-file'
import { getStorage, setStorage } from './storage'
import { restartApp } from './system'
import { hasPhonePlugins } from './runtime'

const loadPhoneUpdates = () => import('./app-updates-phone')
const simulatedVersionKey = 'played_version'

/** The version number of the last update in a browser, where updates are only simulated. Always empty on phones. */
export const simulatedVersion = (): string => (hasPhonePlugins ? '' : getStorage(simulatedVersionKey))

function simulateInstall(version: string) {
  setStorage(simulatedVersionKey, version)
  restartApp()
}

/**
 * Unpacks an update of the app's web files into a folder of its own. Resolves with a function that restarts the app
 * with the update.
 */
export async function unpackUpdate(file: LocalFile, version: string): Promise<() => Promise<void>> {
  if (hasPhonePlugins) return (await loadPhoneUpdates()).unpackUpdate(file)
  return async () => simulateInstall(version)
}

/**
 * Opens a downloaded Android installer, and Android asks the user whether to install the update. Rejects if the file
 * would install a different app.
 */
export async function openInstallerAndExit(file: LocalFile, version: string) {
  if (hasPhonePlugins) return (await loadPhoneUpdates()).openInstallerAndExit(file)
  simulateInstall(version)
}
