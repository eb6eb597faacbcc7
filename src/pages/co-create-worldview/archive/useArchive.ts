import { computed } from 'vue'
import { api } from '@/api'
import { incompleteText } from '@/api/failure-keywords'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import type { useModeration } from '@/composables/useModeration'
import { failureReporter } from '../failure-reporter'
import { worldIdOf, type WorldPlan } from '../plan'
import { confirmRegeneration, confirmFoundText, confirmPrice } from '../result/price-question'
import { loadStoredWorld } from '../result/stored-world'
import type { Generation } from '../result/useGeneration'
import { useWorldRequest } from '../result/useWorldRequest'
import type { useClickLock } from '../useClickLock'
import { buildWorldArchive, isBlank, readWrittenArchive } from './archive-text'

export const nameLimit = 20

/** How it is told that no text has come: the first time, and when there was one before. */
const failures = {
  first: { refused: '文案生成失败: ', unexplained: '未知错误', failed: '文案生成出错: ' },
  another: { refused: '生成失败：', unexplained: '网络错误', failed: '' },
}

type TextReply = ApiReply<{ description?: string; worldview_id?: Id }>

interface Needs {
  eraComplete: () => boolean
  generation: Generation
  lock: ReturnType<typeof useClickLock>
  moderateTexts: ReturnType<typeof useModeration>['moderateTexts']
  show: (text: string) => void
  /** Stores the plan now. */
  storePlan: () => void
}

/** The text about the world: the service writes it, its author edits it and then has it published. */
export function useArchive(plan: WorldPlan, needs: Needs) {
  const { eraComplete, generation, lock, moderateTexts, show, storePlan } = needs
  const { isWanted, busy, running, confirmAndSend, runningRequest, findPendingResult } = useWorldRequest(
    'text',
    plan,
    {
      find: findText,
      show,
    },
  )
  const text = computed(() => buildWorldArchive(plan.archive))

  async function isNameFine() {
    const name = plan.worldName.trim()
    if (name && name.length <= nameLimit)
      return moderateTexts(
        [{ text: name, label: '世界名称' }],
        '检测到世界名称中存在不合规内容，请修改后再继续：',
      )
    show(name ? '世界名称不能超过20个字' : '请为你的世界起一个名字')
    return false
  }

  const tell = failureReporter(isWanted, show)

  /** What was written, and paid, and whose way here broke off. */
  async function findText(): Promise<TextReply | undefined> {
    const { description } = await loadStoredWorld(plan)
    const text = description?.trim()
    const isNew = text && text !== plan.creationResult.description?.trim()
    return isNew ? { code: 200, data: { description } } : undefined
  }

  function take(description: unknown) {
    plan.archive = readWrittenArchive(String(description))
    plan.creationResult.description = String(description)
  }

  /** What was there stays until the new text has come. */
  async function receive(answer: Promise<TextReply | undefined>) {
    const isFirst = plan.resultPhase === 'idle'
    const { refused, unexplained, failed } = failures[isFirst ? 'first' : 'another']
    try {
      const reply = await answer
      if (!reply) return
      const { description, worldview_id } = replyData(reply)
      if (!isSuccess(reply)) await tell(replyText(reply, unexplained), refused)
      else if (!description) await tell(incompleteText, failed)
      else {
        if (isFirst && worldview_id) plan.creationResult.worldview_id = worldview_id
        take(description)
      }
    } catch (failure) {
      await tell(readableReason(failure) || '操作失败', failed)
    }
    if (isFirst) plan.resultPhase = 'text_done'
    // Its author may have left meanwhile.
    storePlan()
  }

  const request = () => ({
    worldview_id: worldIdOf(plan) ?? 0,
    worldview_name: plan.worldName,
    config: JSON.stringify(plan.config),
  })
  function write(agree: () => Promise<boolean>) {
    /** What its author gives up for the new text. */
    let former: string | undefined
    return receive(
      confirmAndSend(
        async () => (await agree()) && isNameFine(),
        (paidRequest) => {
          former = text.value
          return generation.run('text', () => api.generateWorldText(request(), paidRequest))
        },
        () => isBlank(plan.archive) || text.value === former || (isWanted() && confirmFoundText()),
      ),
    )
  }

  /** The page was left while a text was being written. One that came long ago spares what its author has written. */
  async function resume() {
    const writing = runningRequest()
    if (writing) return receive(generation.run('text', () => writing))
    const isFree = () => isBlank(plan.archive) && !generation.runningKind.value
    const found = await findPendingResult(isFree).catch(() => undefined)
    if (!found) return
    take(replyData(found).description)
    plan.resultPhase = 'text_done'
    storePlan()
  }

  async function generateText() {
    if (!lock.tryClickLock(600)) return
    if (!eraComplete()) return show('请先完成所有时代维度设定')
    await write(() => confirmPrice('text', plan, isWanted))
  }

  function go(phase: WorldPlan['resultPhase'], ms: number) {
    if (lock.tryClickLock(ms)) plan.resultPhase = phase
  }

  /** What is published can be edited no more. */
  function confirmArchive() {
    if (isBlank(plan.archive)) show('世界观档案还是空的，请先填写或重新生成')
    else go('finalize', 1500)
  }

  return {
    resume,
    text,
    /** By the service, whatever its author has made of it since. */
    isWrittenByAi: computed(() => Boolean(plan.creationResult.description)),
    running,
    busy,
    generateText,
    regenerateText: () => write(confirmRegeneration),
    backToConfig: () => go('idle', 600),
    backToArchive: () => go('text_done', 600),
    /** From the steps, where the world may have got another name. */
    continueArchive: async () => void ((await isNameFine()) && go('text_done', 600)),
    confirmArchive,
  }
}
