import { effectScope, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { StreamEvent } from '@/api/streams/stream-events'
import { showModal, showToast } from '@/platform/dialogs'
import type { StreamCallbacks, StreamRequest } from '@/view-modules/stream-fetcher'
import type { ChapterState } from '../useChapter'
import { useChapterText } from '../useChapterText'
import { useGeneration } from './useGeneration'

vi.mock('@/shell/ensure-login', () => ({ ensureLogin: async () => true }))
vi.mock('@/platform/dialogs', async (load) => ({
  ...(await load<object>()),
  showModal: vi.fn(async () => ({ confirm: true, cancel: false })),
  showToast: vi.fn(),
}))
beforeEach(() => void vi.clearAllMocks())

const empty = { scenarios: [], styles: [], vocabs: [], memes: [] }

async function generate({ events = [] as StreamEvent[], advice = '', timeline_ids = '', isLeft = false }) {
  const text = useChapterText()
  text.setSavedText('旧文')
  const chapter = { chapter: ref({ id: 3, timeline_ids }), loading: ref(false) } as unknown as ChapterState
  const startStream = vi.fn(
    async (_url: string, { isWanted }: StreamRequest, { onChunk, onComplete }: StreamCallbacks) => {
      isWanted?.markSent?.()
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
  await vi.waitFor(() => expect(text.isAiBusy.value).toBe(false))
  const request = startStream.mock.calls[0]?.[1] as { body: string } | undefined
  return { text: text.editorText.value, body: request && JSON.parse(request.body), options }
}

const piece = { content: '新文' }
it.each<[string, { events: StreamEvent[]; advice?: string; text: string; fails?: boolean }]>([
  [
    'the editor shows the formatted text that the service sends at the end',
    {
      events: [piece, { done: true, formatted_content: '排好', content: '没排' }],
      text: '排好',
    },
  ],
  [
    'the editor shows the plain text if the service sends no formatted one',
    {
      events: [piece, { done: true, content: '没排' }],
      text: '没排',
    },
  ],
  [
    'the editor keeps the text received so far if the service sends none at the end',
    {
      events: [piece, { done: true }],
      text: '新文',
    },
  ],
  [
    'an empty text at the end is reported as a failure, and the editor keeps the text received so far',
    {
      events: [piece, { done: true, formatted_content: ' ' }],
      text: '新文',
      fails: true,
    },
  ],
  [
    'the old text returns if AI breaks off while it rewrites the chapter',
    {
      events: [piece],
      advice: '更冷一些',
      text: '旧文',
      fails: true,
    },
  ],
])('when AI writes a chapter, %s', async (_, { events, advice, text, fails = false }) => {
  const run = await generate({ events, advice })
  expect(run.text).toBe(text)
  expect(run.options.onFinished).toHaveBeenCalledTimes(fails ? 0 : 1)
  const title = fails ? '生成失败' : '提示'
  await vi.waitFor(() => expect(vi.mocked(showModal).mock.lastCall![0]!.title).toBe(title))
})

it('if the stored list of timelines of a chapter is damaged, AI can still write the chapter, but without timelines', async () => {
  expect((await generate({ timeline_ids: '[4]' })).body).toEqual({
    chapter_id: 3,
    timeline_ids: [4],
    private_library: empty,
    public_library_ids: [],
  })
  const { body } = await generate({ advice: ' 更冷一些 ', timeline_ids: '[4' })
  expect(body).toMatchObject({ assistant_advice: '更冷一些', timeline_ids: [] })
})

it('advice for rewriting a chapter may have up to 12000 characters, and a rare Chinese character such as 𠮷 counts as one, not two', async () => {
  expect((await generate({ advice: '𠮷'.repeat(12_000) })).body).toBeDefined()
  expect((await generate({ advice: '𠮷'.repeat(12_001) })).body).toBeUndefined()
  expect(showToast).toHaveBeenCalledWith('请选择不超过 12000 字的审查建议')
})

it('if the user leaves the page before AI has begun to write a chapter text, AI is not asked to write it', async () => {
  expect((await generate({ isLeft: true })).body).toBeUndefined()
  expect(showModal).not.toHaveBeenCalled()
})
