import { App } from '@capacitor/app'
import { registerPlugin, WebView } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { unzip, type Unzipped } from 'fflate'
import { toBase64, type LocalFile } from './local-file'

interface InstallerPlugin {
  /** The id of the app that the file would install, or empty if the file is not an installer. */
  packageId(options: { uri: string }): Promise<{ id: string }>
  open(options: { uri: string }): Promise<void>
}
const Installer = registerPlugin<InstallerPlugin>('Installer')

/** The folder for downloaded updates. Its name is fixed: on iOS the web view loads updates only from there. */
const snapshots = { path: 'ionic_built_snapshots', directory: Directory.LibraryNoCloud }
const pieceBytes = 3 * 1024 * 1024

const extract = (bytes: Uint8Array) =>
  new Promise<Unzipped>((resolve, reject) =>
    unzip(bytes, (error, files) => (error ? reject(error) : resolve(files))),
  )

/** Deletes a half-written update, because the phone may be short of space. Then throws the original error again. */
const cleanUpAndRethrow = (remove: () => Promise<unknown>) => async (failure: unknown) => {
  await remove().catch(() => {})
  throw failure
}

/** Android ends the path of a folder with a slash. Paths are stored and compared without it. */
const withoutSlash = (folder: string) => folder.replace(/\/$/, '')

async function removeOldUpdates() {
  const runningFolder = withoutSlash((await WebView.getServerBasePath()).path)
  const { files } = await Filesystem.readdir(snapshots).catch(() => ({ files: [] }))
  for (const { name } of files) {
    if (!runningFolder.endsWith(name))
      await Filesystem.rmdir({ ...snapshots, path: `${snapshots.path}/${name}`, recursive: true })
  }
}

export async function unpackUpdate({ blob }: LocalFile) {
  const files = await extract(new Uint8Array(await blob.arrayBuffer()))
  const names = Object.keys(files).filter((name) => !name.endsWith('/'))
  if (!files['index.html'] || names.some((name) => name.split('/').includes('..')))
    throw new Error('not a package of this app')
  await removeOldUpdates()
  const folder = { ...snapshots, path: `${snapshots.path}/${Date.now()}` }
  const unpack = async () => {
    for (const name of names) {
      const data = await toBase64(new Blob([files[name] as BlobPart]))
      await Filesystem.writeFile({ ...folder, path: `${folder.path}/${name}`, data, recursive: true })
    }
  }
  await unpack().catch(cleanUpAndRethrow(() => Filesystem.rmdir({ ...folder, recursive: true })))
  const { uri } = await Filesystem.getUri(folder)
  const path = withoutSlash(decodeURIComponent(uri.replace('file://', '')))
  return async () => {
    // Both calls are made at once. Setting the path reloads the web view, so no code would run after waiting for the
    // first one.
    await Promise.all([WebView.setServerBasePath({ path }), WebView.persistServerBasePath()])
  }
}

export async function openInstallerAndExit({ blob }: LocalFile) {
  const file = { path: 'update.apk', directory: Directory.Cache }
  const write = async () => {
    await Filesystem.writeFile({ ...file, data: '' })
    for (let at = 0; at < blob.size; at += pieceBytes)
      await Filesystem.appendFile({ ...file, data: await toBase64(blob.slice(at, at + pieceBytes)) })
  }
  await write().catch(cleanUpAndRethrow(() => Filesystem.deleteFile(file)))
  const { uri } = await Filesystem.getUri(file)
  const [installed, downloaded] = await Promise.all([App.getInfo(), Installer.packageId({ uri })])
  if (downloaded.id !== installed.id) throw new Error('安装包校验失败')
  await Installer.open({ uri })
  await App.exitApp()
}
