import { Blob } from 'node:buffer'
import { WebView } from '@capacitor/core'
import { Filesystem } from '@capacitor/filesystem'
import { strToU8, zipSync } from 'fflate'
import { beforeEach, expect, it, vi } from 'vitest'
import type { LocalFile } from './local-file'
import { openInstallerAndExit, unpackUpdate } from './app-updates-phone'

const installer = vi.hoisted(() => ({ packageId: vi.fn(), open: vi.fn() }))
vi.mock('@capacitor/app', () => ({
  App: { getInfo: async () => ({ id: 'app.quillmere' }), exitApp: vi.fn() },
}))
vi.mock('@capacitor/core', () => ({
  registerPlugin: () => installer,
  WebView: {
    // Ends with a slash, as folders do on Android.
    getServerBasePath: async () => ({ path: '/data/ionic_built_snapshots/running/' }),
    setServerBasePath: vi.fn(),
    persistServerBasePath: vi.fn(),
  },
}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: {
    writeFile: vi.fn(),
    appendFile: vi.fn(),
    deleteFile: vi.fn(async () => {}),
    rmdir: vi.fn(async () => {}),
    readdir: async () => ({ files: [{ name: 'running' }, { name: 'old' }] }),
    getUri: async ({ path }: { path: string }) => ({
      uri: `file:///data/${path}${path.includes('.') ? '' : '/'}`,
    }),
  },
}))
vi.mock('./local-file', () => ({
  toBase64: async (blob: { arrayBuffer(): Promise<ArrayBuffer> }) =>
    Buffer.from(await blob.arrayBuffer()).toString('base64'),
}))

const packageOf = (files: Record<string, string>) => {
  const entries = Object.entries(files).map(([name, text]) => [name, strToU8(text)])
  return { blob: new Blob([zipSync(Object.fromEntries(entries))]) } as unknown as LocalFile
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.stubGlobal('Blob', Blob)
})

it('an update is unpacked into a new folder, and used only when the app restarts', async () => {
  const restart = await unpackUpdate(packageOf({ 'index.html': '新', 'assets/a.js': 'a' }))
  const written = vi.mocked(Filesystem.writeFile).mock.calls.map(([file]) => file)
  const [folder] = written[0]!.path.split('/index.html')
  expect(folder).toMatch(/^ionic_built_snapshots\/\d+$/)
  expect(written.map(({ path, data }) => [path, Buffer.from(data as string, 'base64').toString()])).toEqual([
    [`${folder}/index.html`, '新'],
    [`${folder}/assets/a.js`, 'a'],
  ])
  expect(vi.mocked(Filesystem.rmdir).mock.calls.map(([old]) => old.path)).toEqual([
    'ionic_built_snapshots/old',
  ])
  expect(WebView.setServerBasePath).not.toHaveBeenCalled()

  await restart()
  expect(WebView.setServerBasePath).toHaveBeenCalledWith({ path: `/data/${folder}` })
  expect(WebView.persistServerBasePath).toHaveBeenCalledOnce()
})

it('an update for which the phone has no space is deleted again', async () => {
  vi.mocked(Filesystem.writeFile).mockRejectedValueOnce(new Error('No space left'))
  await expect(unpackUpdate(packageOf({ 'index.html': '新' }))).rejects.toThrow('No space left')
  const [folder] = vi.mocked(Filesystem.writeFile).mock.lastCall![0].path.split('/index.html')
  expect(Filesystem.rmdir).toHaveBeenLastCalledWith(
    expect.objectContaining({ path: folder, recursive: true }),
  )
  vi.mocked(Filesystem.appendFile).mockRejectedValueOnce(new Error('No space left'))
  await expect(openInstallerAndExit(packageOf({ any: '' }))).rejects.toThrow('No space left')
  expect(Filesystem.deleteFile).toHaveBeenCalledWith(expect.objectContaining({ path: 'update.apk' }))
})

it.each([
  ['without an index.html', { 'a.js': 'a' }],
  ['that would write outside its folder', { 'index.html': '', '../../token': 'x' }],
])('an update %s is refused', async (_, files) => {
  await expect(unpackUpdate(packageOf(files as Record<string, string>))).rejects.toThrow()
  expect(Filesystem.writeFile).not.toHaveBeenCalled()
})

it('an installer is opened only if it belongs to this app', async () => {
  const file = packageOf({ any: '' })
  installer.packageId.mockResolvedValue({ id: 'com.other' })
  await expect(openInstallerAndExit(file)).rejects.toThrow('校验')
  expect(installer.open).not.toHaveBeenCalled()
  installer.packageId.mockResolvedValue({ id: 'app.quillmere' })
  await openInstallerAndExit(file)
  expect(installer.open).toHaveBeenCalledWith({ uri: 'file:///data/update.apk' })
})
