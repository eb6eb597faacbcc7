import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { textToast, dialogQueue } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { useEditing } from './useEditing'
import { useNovelLoad } from './useNovelLoad'

const fail = () => Promise.reject(new Error('HTTP 502'))
const newLoad = () => effectScope().run(() => useNovelLoad(fail, fail, async () => {}))!

it('a failed save shows one message, even if the novel cannot be reloaded either', async () => {
  setStorage('token', 'secret')
  const { loadFailure, loadNovelDetail } = newLoad()
  await useEditing(loadNovelDetail).saveAndReport(fail)
  await flushPromises()
  expect(loadFailure.value).toBe('加载失败，请刷新重试')
  expect([dialogQueue.length, textToast.value]).toEqual([1, undefined])
})

it('a novel that fails to load shows a message, unless the login has expired', async () => {
  for (const [token, told] of [
    ['', undefined],
    ['secret', '加载失败，请刷新重试'],
  ]) {
    setStorage('token', token)
    await newLoad().loadNovelDetail()
    expect(textToast.value?.text).toBe(told)
  }
})
