/**
 * Newer forms of the app itself. A browser has nothing to replace: there the install is played, and only the version
 * that would now be running is remembered.
 */
import type { LocalFile } from './local-file'
import { getStorage, setStorage } from './storage'
import { restartApp } from './system'
import { native } from './runtime'

const phone = () => import('./packages-phone')
const playedVersion = 'played_version'

/** The version that a played install has put in the place of the running one; empty on phones. */
export const installedVersion = (): string => (native ? '' : getStorage(playedVersion))

function play(version: string) {
  setStorage(playedVersion, version)
  restartApp()
}

/** Makes a package of resources ready beside the running ones. Resolves with the way to start the app anew on them. */
export async function unpackResources(file: LocalFile, version: string): Promise<() => Promise<void>> {
  if (native) return (await phone()).unpackResources(file)
  return async () => play(version)
}

/** Hands an Android installer to the system, if it is one of this app, and leaves the rest to it. */
export async function openInstaller(file: LocalFile, version: string) {
  if (native) return (await phone()).openInstaller(file)
  play(version)
}
