import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { openStream } from '@/platform/http'
import PageStack from '@/platform/PageStack.vue'
import { definePages, reLaunch } from '@/platform/pages'
import ShortStoryStreamRender from './ShortStoryStreamRender.vue'

vi.mock('@/platform/http', () => ({ openStream: vi.fn() }))

const page = {
  components: { ShortStoryStreamRender },
  template: '<ShortStoryStreamRender ref="streamRenderRef" /><p id="loading-animation">AI正在创作...</p>',
}
definePages([{ path: 'story', title: '短篇小说' }], { story: async () => ({ default: page }) })

async function* body(...events: object[]) {
  for (const event of events) yield new TextEncoder().encode(`data: ${JSON.stringify(event)}\n\n`)
}

it('when the first text of a short story arrives, the loading animation is hidden before the page receives the text', async () => {
  const parts = body({ ai_evaluation: '情节紧凑' }, { chunk: '雨' })
  vi.mocked(openStream).mockResolvedValue({ status: 200, statusText: '', headers: {}, body: parts })
  await reLaunch('story')
  const stack = mount(PageStack)
  const animation = stack.get<HTMLElement>('#loading-animation').element
  const host: any = stack.getComponent(ShortStoryStreamRender).vm

  const seen: string[] = []
  const onChunk = () => seen.push(animation.style.display)
  await new Promise((onComplete) => host.startStream('/story', { method: 'POST' }, { onChunk, onComplete }))
  expect(seen).toEqual(['', 'none'])
})
