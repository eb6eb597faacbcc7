import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { loadGraphLibrary } from './load-graph-library'
import RelationGraph from './relation-graph.vue'

const isVisible = ref(false)
vi.mock('@vueuse/core', () => ({ useElementVisibility: () => isVisible }))
vi.mock('./load-graph-library')

test('a character that was deleted while the graph library was loading is not in the graph', async () => {
  const Network = vi.fn(
    class {
      on = vi.fn()
    },
  )
  let finishLoading: (library: any) => void = () => {}
  vi.mocked(loadGraphLibrary).mockReturnValue(new Promise((resolve) => (finishLoading = resolve)))
  const [first, second] = [{ id: 1 }, { id: 2 }]
  const graph = mount(RelationGraph, { props: { nodes: [first, second], lines: [], options: {} } })
  isVisible.value = true
  await flushPromises()

  await graph.setProps({ nodes: [first] })
  finishLoading(Network)
  await flushPromises()
  expect(Network).toHaveBeenCalledExactlyOnceWith(expect.anything(), { nodes: [{ id: '1' }], edges: [] }, {})
})
