import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { setStorage } from '@/platform/storage'
import { showConfirm } from '@/shell/dialogs'
import { useFormDraft } from './useFormDraft'
import { unsavedKey } from './useUnsaved'

vi.mock('@/platform/page-hooks', () => ({ onHide: vi.fn() }))
vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn(async () => true) }))

it('a form that was left before it had come asks nothing, and the next one offers its words', async () => {
  setStorage(unsavedKey('form', '1'), '手写')
  const put = vi.fn()
  const open = () => {
    const scope = effectScope()
    const form = { changes: () => null, isNews: () => true, put }
    return { scope, ...scope.run(() => useFormDraft<string>('form', '1', form))! }
  }
  const left = open()
  left.scope.stop()
  await left.offer()
  expect(showConfirm).not.toHaveBeenCalled()
  await open().offer()
  expect(put).toHaveBeenCalledWith('手写')
})
