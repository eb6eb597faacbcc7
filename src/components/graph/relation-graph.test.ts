import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { loadGraphLibrary } from './load-graph-library'
import RelationGraph, { type GraphLine } from './relation-graph.vue'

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

/** Opens a graph whose box is 360 px wide and high. `swipe` ends a swipe that has moved `middle` to the middle. */
async function openGraph(positions: Record<string, { x: number; y: number }>, lines: GraphLine[] = []) {
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(360)
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(360)
  let middle = { x: 0, y: 0 }
  const moveTo = vi.fn()
  let endSwipe = () => {}
  const Network = class {
    on(event: string, handle: (details: object) => void) {
      if (event === 'dragEnd') endSwipe = () => handle({ nodes: [] })
    }
    getPositions = () => positions
    getViewPosition = () => middle
    getScale = () => 1
    moveTo = moveTo
    destroy() {}
  }
  vi.mocked(loadGraphLibrary).mockResolvedValue(Network as any)
  isVisible.value = false
  mount(RelationGraph, { props: { nodes: Object.keys(positions).map((id) => ({ id })), lines, options: {} } })
  isVisible.value = true
  await flushPromises()
  const swipe = (x: number, y: number) => {
    middle = { x, y }
    endSwipe()
  }
  return { swipe, moveTo }
}

test('after a swipe, only a graph that has left the middle of its box moves back', async () => {
  const { swipe, moveTo } = await openGraph({ 1: { x: 0, y: 0 } })
  // At first, the portrait and the name below it are in the middle together, so the portrait is above the middle.
  swipe(0, 23)
  expect(moveTo).not.toHaveBeenCalled()
  swipe(0, 400)
  expect(moveTo).toHaveBeenCalledOnce()
})

test('an enlarged graph stays where it is if a character is visible, even if another one is nearer, but outside of the box', async () => {
  const { swipe, moveTo } = await openGraph({
    1: { x: 190, y: 0 },
    2: { x: 170, y: 170 },
    3: { x: -1000, y: -1000 },
  })
  swipe(0, 0)
  expect(moveTo).not.toHaveBeenCalled()
})

test('a swipe to an empty corner of a large graph ends at the nearest relation', async () => {
  const { swipe, moveTo } = await openGraph({ 1: { x: 0, y: 0 }, 2: { x: 1000, y: 1000 } }, [
    { from: 1, to: 2 },
  ])
  swipe(400, 600)
  expect(moveTo).not.toHaveBeenCalled()
  swipe(900, 100)
  expect(moveTo.mock.calls).toMatchObject([[{ position: { x: 500, y: 500 } }]])
})
