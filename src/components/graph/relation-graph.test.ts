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

test('after a swipe, only a graph that has left the middle of its box moves back', async () => {
  const middle = { x: 0, y: 0 }
  const moveTo = vi.fn()
  let endSwipe = () => {}
  const Network = class {
    on(event: string, handle: (details: object) => void) {
      if (event === 'dragEnd') endSwipe = () => handle({ nodes: [] })
    }
    getPositions = () => ({ 1: { x: 0, y: 0 } })
    getViewPosition = () => middle
    getScale = () => 1
    moveTo = moveTo
    destroy() {}
  }
  vi.mocked(loadGraphLibrary).mockResolvedValue(Network as any)
  isVisible.value = false
  mount(RelationGraph, { props: { nodes: [{ id: 1 }], lines: [], options: {} } })
  isVisible.value = true
  await flushPromises()

  // At first, the portrait and the name below it are in the middle together, so the portrait is above the middle.
  middle.y = 23
  endSwipe()
  expect(moveTo).not.toHaveBeenCalled()
  middle.y = 400
  endSwipe()
  expect(moveTo).toHaveBeenCalledOnce()
})
