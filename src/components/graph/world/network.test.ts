import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import PageStack from '@/platform/PageStack.vue'
import { definePages, reLaunch } from '@/platform/pages'
import RelationshipNetwork from './RelationshipNetwork.vue'

vi.mock('@/components/sheet-panel.vue', () => ({ default: { template: '<div />' } }))

const worldId = ref(1)
const page = {
  components: { RelationshipNetwork },
  setup: () => ({ worldId }),
  template: '<RelationshipNetwork scope="world" :world-id="worldId" />',
}
definePages([{ path: 'world', title: '世界' }], { world: async () => ({ default: page }) })

it('the relationship graph ignores a late reply for a world that the user has left, and shows why the service refuses a request', async () => {
  const answers: ((reply: ApiReply) => void)[] = []
  vi.spyOn(api, 'getWorldRelationships').mockImplementation(
    () => new Promise((resolve) => void answers.push(resolve)),
  )
  await reLaunch('world')
  const stack = mount(PageStack)
  worldId.value = 2
  await flushPromises()
  answers[1]!({ code: 403, msg: '这个世界不对外开放' })
  await flushPromises()
  answers[0]!({ characters: [] })
  await flushPromises()
  expect(stack.text()).toContain('这个世界不对外开放')
  expect(stack.text()).not.toContain('还没有角色')

  worldId.value = 1
  await flushPromises()
  answers[2]!({ code: 0, nodes: [] })
  await flushPromises()
  expect(stack.text()).toContain('还没有角色')
})
