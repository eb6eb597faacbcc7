import { computed, ref, toRef } from 'vue'
import { api } from '@/api'
import { cancelledText } from '@/api/failure-keywords'
import type { RequestTracker, IsWanted } from '@/api/quote'
import { isSuccess, replyText } from '@/api/replies'
import {
  hasCharacters,
  readCast,
  attachPlotRelationships,
  withoutRelations,
} from '@/components/creation/story/cast'
import { useMadeByAi } from '@/components/creation/useMadeByAi'
import { useLiveText } from '@/components/creation/useLiveText'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import { createPaidRequest } from '@/composables/create-paid-request'
import { showToast } from '@/platform/dialogs'
import { routeGenerationError, readableMessage } from '../../failed-generation'
import { stepNumbers, type OutlinePlan } from './plan'
import type { WrittenStep } from './step-texts'

const maxSilenceMs = 60_000

interface WizardVisibility {
  /** Whether the novel page is still open, and the user has not discarded the outline. */
  isPageOpen: IsWanted
  isVisible: IsWanted
  /** Hides the wizard. The outline is kept. */
  close: () => void
}

/**
 * Lets the AI write the background, the characters, the plot and the highlights of an outline. Each function opens
 * the step in which its result appears.
 */
export function useOutlineGeneration(
  novel_id: string,
  plan: OutlinePlan,
  { isPageOpen, isVisible, close }: WizardVisibility,
) {
  const paidRequestFactory = (kind: WrittenStep | 'cast') => () =>
    createPaidRequest({ kind, subject: novel_id, isWanted: isVisible })
  const liveTexts = {
    background: useLiveText(toRef(plan, 'background'), { newPaidRequest: paidRequestFactory('background') }),
    plot: useLiveText(toRef(plan, 'plot'), {
      newPaidRequest: paidRequestFactory('plot'),
      maxSilenceMs,
      previousText: toRef(plan, 'formerPlot'),
      onSilence: () => isPageOpen() && showToast('生成超时，请重试或手动填写情节'),
    }),
    highlights: useLiveText(toRef(plan, 'highlights'), { newPaidRequest: paidRequestFactory('highlights') }),
  }
  const generatingCast = ref(false)
  const isCastByAi = useMadeByAi(() => hasCharacters(plan.cast))
  const isAnyRunning = computed(
    () => generatingCast.value || Object.values(liveTexts).some(({ writing }) => writing.value),
  )

  /**
   * Tells the user why AI could not write a text. The attempt may have cost credits, so the message appears even if
   * the wizard is closed. If the user has declined the price, the message only appears while the wizard is open.
   */
  const reportFailure = (message: string, fallback: string) =>
    routeGenerationError(readableMessage(message, fallback), {
      isWanted: message === cancelledText ? isVisible : isPageOpen,
      close,
    })

  async function write(step: WrittenStep, body: object, fallback: string) {
    plan.step = stepNumbers[step]
    const path = `novel.php?action=generate_${step}&stream=1`
    const result = await liveTexts[step].write(path, { novel_id, ...body })
    if (result && 'failure' in result) void reportFailure(result.failure, fallback)
    return result && 'finalEvent' in result ? result.finalEvent : undefined
  }

  const writeBackground = () =>
    write('background', { chapter_count: plan.chapterCount }, '生成背景失败，请稍后重试')

  async function generateCast() {
    plan.step = stepNumbers.cast
    generatingCast.value = true
    try {
      const send = (paidRequest: RequestTracker) =>
        api.generateCharacters({ novel_id, background: plan.background }, paidRequest)
      const reply = await sendConfirmedRequest(paidRequestFactory('cast')(), { send })
      const cast = readCast(reply?.data)
      if (!isSuccess(reply)) void reportFailure(replyText(reply, ''), '生成角色失败')
      else if (hasCharacters(cast)) {
        plan.cast = cast
        isCastByAi.value = true
      } else void reportFailure('', '生成角色失败')
    } catch (failure: any) {
      void reportFailure(failure?.msg || failure?.message || '', '生成角色失败，请稍后重试')
    } finally {
      generatingCast.value = false
    }
  }

  async function writePlot() {
    const { chapterCount: chapter_count, background, cast } = plan
    const body = { chapter_count, background, ...withoutRelations(cast) }
    const finalEvent = await write('plot', body, '生成情节失败，请稍后重试')
    if (finalEvent) plan.cast = attachPlotRelationships(plan.cast, finalEvent.relationships)
  }

  function writeHighlights() {
    const { background, plot, cast } = plan
    const characters = [...cast.protagonists, ...cast.supportings]
    return write('highlights', { background, plot, characters }, '生成亮点失败，请稍后重试')
  }

  return {
    liveTexts,
    generatingCast,
    isCastByAi,
    isAnyRunning,
    paidRequestFactory,
    writeBackground,
    generateCast,
    writePlot,
    writeHighlights,
  }
}
