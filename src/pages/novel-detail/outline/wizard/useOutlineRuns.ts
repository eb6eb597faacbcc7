import { computed, ref, toRef } from 'vue'
import { api } from '@/api'
import { cancelledText } from '@/api/failure-keywords'
import type { TrackedRequest, StillWanted } from '@/api/quote'
import { isSuccess, replyText } from '@/api/replies'
import { hasCharacters, readCast, withRelations, withoutRelations } from '@/components/creation/story/cast'
import { useMadeByAi } from '@/components/creation/useMadeByAi'
import { useLiveText } from '@/components/creation/useLiveText'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import { createPaidRequest } from '@/composables/create-paid-request'
import { showToast } from '@/platform/dialogs'
import { reportFailedGeneration, readableMessage } from '../../failed-generation'
import { steps, type OutlinePlan } from './plan'
import type { WrittenStep } from './step-texts'

const longestSilence = 60_000

interface Author {
  /** Still on the page, and has not given the plan up. */
  isHere: StillWanted
  /** Looks at the plan. */
  isWatching: StillWanted
  /** Leaves it for now. */
  close: () => void
}

/** What the service writes of an outline. Each run opens its own step. */
export function useOutlineRuns(novel_id: string, plan: OutlinePlan, { isHere, isWatching, close }: Author) {
  const orderOf = (kind: WrittenStep | 'cast') => () =>
    createPaidRequest({ kind, subject: novel_id, isWanted: isWatching })
  const texts = {
    background: useLiveText(toRef(plan, 'background'), { newPaidRequest: orderOf('background') }),
    plot: useLiveText(toRef(plan, 'plot'), {
      newPaidRequest: orderOf('plot'),
      maxSilenceMs: longestSilence,
      previousText: toRef(plan, 'formerPlot'),
      onSilence: () => isHere() && showToast('生成超时，请重试或手动填写情节'),
    }),
    highlights: useLiveText(toRef(plan, 'highlights'), { newPaidRequest: orderOf('highlights') }),
  }
  const inventing = ref(false)
  const isCastByAi = useMadeByAi(() => hasCharacters(plan.cast))
  const running = computed(() => inventing.value || Object.values(texts).some(({ writing }) => writing.value))

  /** Whoever closed the drawer over a price has answered it; a run that was begun is still theirs. */
  const fail = (message: string, fallback: string) =>
    reportFailedGeneration(readableMessage(message, fallback), {
      isWanted: message === cancelledText ? isWatching : isHere,
      close,
    })

  async function write(step: WrittenStep, body: object, fallback: string) {
    plan.step = steps[step]
    const address = `novel.php?action=generate_${step}&stream=1`
    const result = await texts[step].write(address, { novel_id, ...body })
    if (result && 'failure' in result) void fail(result.failure, fallback)
    return result && 'done' in result ? result.done : undefined
  }

  const writeBackground = () =>
    write('background', { chapter_count: plan.chapterCount }, '生成背景失败，请稍后重试')

  async function inventCast() {
    plan.step = steps.cast
    inventing.value = true
    try {
      const send = (paidRequest: TrackedRequest) =>
        api.generateCharacters({ novel_id, background: plan.background }, paidRequest)
      const reply = await sendConfirmedRequest(orderOf('cast')(), { send })
      const cast = readCast(reply?.data)
      if (!isSuccess(reply)) void fail(replyText(reply, ''), '生成角色失败')
      else if (hasCharacters(cast)) {
        plan.cast = cast
        isCastByAi.value = true
      } else void fail('', '生成角色失败')
    } catch (failure: any) {
      void fail(failure?.msg || failure?.message || '', '生成角色失败，请稍后重试')
    } finally {
      inventing.value = false
    }
  }

  async function writePlot() {
    const { chapterCount: chapter_count, background, cast } = plan
    const body = { chapter_count, background, ...withoutRelations(cast) }
    const done = await write('plot', body, '生成情节失败，请稍后重试')
    if (done) plan.cast = withRelations(plan.cast, done.relationships)
  }

  function writeHighlights() {
    const { background, plot, cast } = plan
    const characters = [...cast.protagonists, ...cast.supportings]
    return write('highlights', { background, plot, characters }, '生成亮点失败，请稍后重试')
  }

  return {
    texts,
    inventing,
    isCastByAi,
    running,
    orderOf,
    writeBackground,
    inventCast,
    writePlot,
    writeHighlights,
  }
}
