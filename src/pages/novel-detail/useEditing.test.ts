import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { globalToast, openDialogs } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { useEditing } from './useEditing'
import { useNovelLoad } from './useNovelLoad'

it('a failed save is told once, also when the novel cannot be loaded either', async () => {
  setStorage('token', 'secret')
  const fail = () => Promise.reject(new Error('HTTP 502'))
  const { failure, loadNovelDetail } = effectScope().run(() => useNovelLoad(fail, fail, async () => {}))!
  await useEditing(loadNovelDetail).send(fail)
  await flushPromises()
  expect(failure.value).toBe('加载失败，请刷新重试')
  expect([openDialogs.length, globalToast.value]).toEqual([1, undefined])
})
