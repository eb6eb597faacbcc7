import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { setStorage } from '@/platform/storage'
import { showConfirm } from '@/shell/dialogs'
import { useFormDraft } from './useFormDraft'
import { unsavedBackupKey } from './useUnsavedBackup'

vi.mock('@/platform/page-hooks', () => ({ onHide: vi.fn() }))
vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn(async () => true) }))

it('a form that was closed while loading does not offer to restore its draft, but does so when it is opened again', async () => {
  setStorage(unsavedBackupKey('form', '1'), '手写')
  const put = vi.fn()
  const open = () => {
    const scope = effectScope()
    const form = { unsavedChanges: () => null, isDifferent: () => true, restore: put }
    return { scope, ...scope.run(() => useFormDraft<string>('form', '1', form))! }
  }
  const left = open()
  left.scope.stop()
  await left.offerRestore()
  expect(showConfirm).not.toHaveBeenCalled()
  await open().offerRestore()
  expect(put).toHaveBeenCalledWith('手写')
})
