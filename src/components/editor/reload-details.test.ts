import { promiseTimeout } from '@vueuse/core'
import { reactive } from 'vue'
import { expect, it } from 'vitest'
import { detailsReloader, updateDetails } from './reload-details'

it('if several replies with the same details arrive one after the other, none of them causes another request', async () => {
  const story = reactive({ title: '灯', template: { mood: '安静' } })
  let requestCount = 0
  const reload = detailsReloader(
    () => ({ ...story }),
    async () => {
      await promiseTimeout(++requestCount * 5)
      return { title: '灯', template: { mood: '安静' } }
    },
  )
  await Promise.all([1, 2, 3].map(async () => updateDetails(story, await reload())))
  expect(requestCount).toBe(3)
})
