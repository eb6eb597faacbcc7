import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { createPaidRequest, hasPendingRequest } from '@/composables/create-paid-request'
import { startGeneration, type StreamCallbacks } from '@/view-modules/stream-fetcher'
import { useLiveText } from './useLiveText'

vi.mock('@/view-modules/stream-fetcher', () => ({ startGeneration: vi.fn() }))

let service: Required<StreamCallbacks>
beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  vi.mocked(startGeneration).mockImplementation(async (_url, { isWanted }, callbacks) => {
    isWanted?.markSent?.()
    service = callbacks as Required<StreamCallbacks>
    return true
  })
})

const plot = { kind: 'plot', subject: 1 }
const newPaidRequest = () => createPaidRequest({ ...plot, isWanted: () => true })
function liveText(former: string, options = {}) {
  const text = ref(former)
  const live = effectScope().run(() => useLiveText(text, { newPaidRequest, ...options }))!
  return { text, ...live }
}
const say = async (...pieces: string[]) => {
  for (const content of pieces) service.onChunk({ content })
  await vi.advanceTimersByTimeAsync(100)
}

test('while AI rewrites a text, the old text is shown until new text arrives, and stored until the new text is complete', async () => {
  const { text, textToStore, writing, write } = liveText('旧稿')
  const written = write('novel.php', {})
  await say()
  expect([text.value, writing.value]).toEqual(['旧稿', true])
  await say('新', '稿')
  expect([text.value, textToStore.value]).toEqual(['新稿', '旧稿'])
  service.onChunk({ done: true, content: '完', relationships: {} })
  expect(await written).toEqual({ finalEvent: { done: true, content: '完', relationships: {} } })
  expect([text.value, textToStore.value, writing.value]).toEqual(['新稿完', '新稿完', false])
})

test.each([
  ['in the middle of rewriting a text, the old text returns', '旧稿', ['半句'], '旧稿'],
  ['before it has begun to rewrite a text, the old text stays', '旧稿', [], '旧稿'],
  ['in the middle of the first version of a text, the unfinished text stays', '', ['半句'], '半句'],
])('if AI fails %s', async (_, former, pieces, left) => {
  const { text, hasOtherVersion, write } = liveText(former)
  const written = write('novel.php', {})
  await say(...pieces)
  service.onError('模型繁忙')
  expect(await written).toEqual({ failure: '模型繁忙' })
  expect(text.value).toBe(left)
  text.value += '。'
  expect(hasOtherVersion.value).toBe(false)
})

test.each([
  ['the text that has arrived replaces the old one', ['全文'], { finalEvent: { done: true } }, '全文'],
  ['the old text stays if no new text has arrived', [], { failure: '' }, '旧稿'],
  ['the old text returns if only white space has arrived', [' \n'], { failure: '' }, '旧稿'],
])('if AI stops rewriting a text without saying that it is done, %s', async (_, pieces, outcome, left) => {
  const { text, write } = liveText('旧稿')
  const written = write('novel.php', {})
  await say(...pieces)
  service.onComplete()
  expect(await written).toEqual(outcome)
  expect(text.value).toBe(left)
  // If nothing has arrived, the service may still write the text and charge for it.
  expect(hasPendingRequest(plot)).toBe(!pieces.length)
})

test('if AI sends nothing for a minute, the user can edit the text, and text that arrives later does not overwrite the edit', async () => {
  const onSilence = vi.fn()
  const { text, writing, write } = liveText('', { maxSilenceMs: 60_000, onSilence })
  const written = write('novel.php', {})
  await say('起')
  await vi.advanceTimersByTimeAsync(59_000)
  await say('承')
  await vi.advanceTimersByTimeAsync(59_000)
  expect([writing.value, onSilence.mock.calls.length]).toEqual([true, 0])
  await vi.advanceTimersByTimeAsync(1000)
  expect([writing.value, onSilence.mock.calls.length]).toEqual([false, 1])
  await say('转')
  expect(text.value).toBe('起承转')
  text.value = '我自己写'
  await say('合')
  expect(text.value).toBe('我自己写')
  service.onError('模型繁忙')
  expect(await written).toBeUndefined()
})

test('if AI stops halfway, the user can switch between the unfinished and the previous text', async () => {
  const { text, hasOtherVersion, swapVersions, write } = liveText('旧稿', { maxSilenceMs: 60_000 })
  const breakOff = async () => {
    const written = write('novel.php', {})
    await say('半')
    await vi.advanceTimersByTimeAsync(60_000)
    return written
  }
  void breakOff()
  await vi.advanceTimersByTimeAsync(61_000)
  service.onError('模型繁忙')
  await say()
  expect([text.value, hasOtherVersion.value]).toEqual(['半', true])
  swapVersions()
  expect(text.value).toBe('旧稿')

  // AI goes on writing while the user looks at the previous text. The new words are added to the unfinished text,
  // which the user sees after switching back.
  void breakOff()
  await vi.advanceTimersByTimeAsync(61_000)
  swapVersions()
  service.onChunk({ content: '句' })
  service.onChunk({ done: true })
  await say()
  expect(text.value).toBe('旧稿')
  swapVersions()
  expect(text.value).toBe('半句')
})

test('if the user edits a text that AI has left unfinished, and AI completes it later, both versions are kept', async () => {
  const editUnfinished = async () => {
    const live = liveText('旧稿', { maxSilenceMs: 60_000 })
    void live.write('novel.php', {})
    await say('半')
    await vi.advanceTimersByTimeAsync(60_000)
    live.text.value = '半，我来改'
    return live
  }
  const complete = async () => {
    service.onChunk({ content: '句' })
    service.onChunk({ done: true })
    await say()
  }
  const { text, hasOtherVersion, swapVersions } = await editUnfinished()
  await complete()
  expect([text.value, hasOtherVersion.value]).toEqual(['半，我来改', true])
  swapVersions()
  expect(text.value).toBe('半句')

  // The user has switched to the previous text, so the edited one is the other version. It must not be replaced.
  const switched = await editUnfinished()
  switched.swapVersions()
  await complete()
  expect(switched.text.value).toBe('旧稿')
  switched.swapVersions()
  expect(switched.text.value).toBe('半，我来改')
})

test('if AI fails twice in a row, the user can still return to the complete text from before', async () => {
  const { text, hasOtherVersion, swapVersions, write } = liveText('旧稿', { maxSilenceMs: 60_000 })
  void write('novel.php', {})
  await say('半句')
  await vi.advanceTimersByTimeAsync(60_000)
  // The second attempt begins before the first one has ended.
  const second = write('novel.php', {})
  await say()
  service.onError('模型繁忙')
  expect(await second).toEqual({ failure: '模型繁忙' })
  expect([text.value, hasOtherVersion.value]).toEqual(['半句', true])
  swapVersions()
  expect(text.value).toBe('旧稿')
})

test('when AI starts again, text that still arrives from the earlier attempt is ignored', async () => {
  const { text, write } = liveText('')
  const first = write('novel.php', {})
  await say('旧')
  const { onChunk } = service
  void write('novel.php', {})
  onChunk({ content: '的' })
  onChunk({ done: true })
  expect(await first).toBeUndefined()
  await say('新')
  expect(text.value).toBe('新')
})
