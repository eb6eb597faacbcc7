import { effectScope, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { StreamEvent } from '@/api/streams/stream-events'
import { showModal, showToast } from '@/platform/dialogs'
import type { StreamCallbacks } from '@/view-modules/stream-fetcher'
import type { Chapter } from '../useChapter'
import { useChapterText } from '../useChapterText'
import { useGeneration } from './useGeneration'

vi.mock('@/shell/check-login', () => ({ checkLogin: async () => true }))
vi.mock('@/platform/dialogs', async (load) => ({
  ...(await load<object>()),
  showModal: vi.fn(async () => ({ confirm: true, cancel: false })),
  showToast: vi.fn(),
}))
beforeEach(() => void vi.clearAllMocks())

const empty = { scenarios: [], styles: [], vocabs: [], memes: [] }

async function generate({ events = [] as StreamEvent[], advice = '', timeline_ids = '', isLeft = false }) {
  const text = useChapterText()
  text.load('旧文')
  const chapter = { chapter: ref({ id: 3, timeline_ids }), loading: ref(false) } as unknown as Chapter
  const startStream = vi.fn(
    async (_url: string, _request: object, { onChunk, onComplete }: StreamCallbacks) => {
      setTimeout(() => {
        events.forEach((event) => onChunk!(event))
        onComplete!()
      })
      return true
    },
  )
  const options = { pickMaterials: async () => empty, startStream, onFinished: vi.fn() }
  const page = effectScope()
  const { requestGeneration } = page.run(() => useGeneration(chapter, text, options))!
  if (isLeft) page.stop()
  await requestGeneration(advice)
  await vi.waitFor(() => expect(text.generating.value).toBe(false))
  const request = startStream.mock.calls[0]?.[1] as { body: string } | undefined
  return { text: text.editorText.value, body: request && JSON.parse(request.body), options }
}

const piece = { content: '新文' }
it.each([
  {
    why: 'the editor shows the formatted text of the final event',
    events: [piece, { done: true, formatted_content: '排好', content: '没排' }],
    text: '排好',
  },
  {
    why: 'without a formatted text, the editor shows the plain text',
    events: [piece, { done: true, content: '没排' }],
    text: '没排',
  },
  {
    why: 'if the final event has no text, the editor keeps the streamed text',
    events: [piece, { done: true }],
    text: '新文',
  },
  {
    why: 'an empty final text is a failure, and the streamed text stays',
    events: [piece, { done: true, formatted_content: ' ' }],
    text: '新文',
    fails: true,
  },
  {
    why: 'if AI fails to rewrite a text as advised, the old text returns',
    events: [piece],
    advice: '更冷一些',
    text: '旧文',
    fails: true,
  },
])('$why', async ({ events, advice, text, fails = false }) => {
  const run = await generate({ events, advice })
  expect(run.text).toBe(text)
  expect(run.options.onFinished).toHaveBeenCalledTimes(fails ? 0 : 1)
  const title = fails ? '生成失败' : '提示'
  await vi.waitFor(() => expect(vi.mocked(showModal).mock.lastCall![0]!.title).toBe(title))
})

it('a request contains advice only if there is any, and no timelines that cannot be parsed', async () => {
  expect((await generate({ timeline_ids: '[4]' })).body).toEqual({
    chapter_id: 3,
    timeline_ids: [4],
    private_library: empty,
    public_library_ids: [],
  })
  const { body } = await generate({ advice: ' 更冷一些 ', timeline_ids: '[4' })
  expect(body).toMatchObject({ assistant_advice: '更冷一些', timeline_ids: [] })
})

it('advice may have up to 12000 characters, and a rare character counts only once', async () => {
  expect((await generate({ advice: '𠮷'.repeat(12_000) })).body).toBeDefined()
  expect((await generate({ advice: '𠮷'.repeat(12_001) })).body).toBeUndefined()
  expect(showToast).toHaveBeenCalledWith('请选择不超过 12000 字的审查建议')
})

it('no text is generated if the user has left the page', async () => {
  expect((await generate({ isLeft: true })).body).toBeUndefined()
  expect(showModal).not.toHaveBeenCalled()
})
