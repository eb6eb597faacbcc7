import { computed, ref } from 'vue'
import { incompleteText } from '@/api/failure-words'
import type { ApiReply } from '@/api/records/reply'
import { accepted, readableReason, recordIn, replyText } from '@/api/replies'
import type { useModeration } from '@/composables/useModeration'
import { usePaidRun } from '@/composables/usePaidRun'
import { useStillWanted } from '@/composables/useStillWanted'
import { failureTeller } from '../failure-teller'
import { worldIdOf, type WorldPlan } from '../plan'
import { priceQuestion } from '../result/price-question'
import type { Generation } from '../result/useGeneration'
import type { useClickLock } from '../useClickLock'
import { buildWorldArchive, isBlank, readWrittenArchive } from './archive-text'
import { fetchLost, textUnderWay, writeText } from './written-text'

export const nameLimit = 20

/** How it is told that no text has come: the first time, and when there was one before. */
const failures = {
  first: { refused: '文案生成失败: ', unexplained: '未知错误', failed: '文案生成出错: ' },
  another: { refused: '生成失败：', unexplained: '网络错误', failed: '' },
}

interface Needs {
  eraComplete: () => boolean
  generation: Generation
  lock: ReturnType<typeof useClickLock>
  moderateTexts: ReturnType<typeof useModeration>['moderateTexts']
  show: (text: string) => void
}

/** The text about the world: the service writes it, its author edits it and then has it published. */
export function useArchive(plan: WorldPlan, { eraComplete, generation, lock, moderateTexts, show }: Needs) {
  const isWanted = useStillWanted()
  const { running, start } = usePaidRun(isWanted)
  const pricing = ref(false)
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

  const tell = failureTeller(isWanted, show)

  function take(description: unknown) {
    plan.archive = readWrittenArchive(String(description))
    plan.creationResult.description = String(description)
    plan.unanswered.text = false
  }

  /** The page was left while a text was being written. One that came long ago spares what its author has edited. */
  async function resume() {
    let lost: ApiReply | undefined
    const find = async () => void (lost = await fetchLost(plan).catch(() => undefined))
    const writing = textUnderWay(plan)
    await (writing ? generation.run('text', () => writing.then(find)) : find())
    if (!lost || !(writing || isBlank(plan.archive)) || generation.making.value) return
    take(lost.data.description)
    plan.resultPhase = 'text_done'
  }

  /** What was there stays until the new text has come. */
  async function write() {
    const isFirst = plan.resultPhase === 'idle'
    const { refused, unexplained, failed } = failures[isFirst ? 'first' : 'another']
    try {
      const reply = await writeText(plan, isWanted, show)
      const { description, worldview_id } = recordIn(reply?.data ?? reply)
      if (!accepted(reply)) await tell(replyText(reply, unexplained), refused)
      else if (!description) await tell(incompleteText, failed)
      else {
        take(description)
        if (isFirst && worldview_id) plan.creationResult.worldview_id = worldview_id
      }
    } catch (failure) {
      await tell(readableReason(failure) || '操作失败', failed)
    }
    if (isFirst) plan.resultPhase = 'text_done'
  }

  const writeNamed = async () => void ((await isNameFine()) && (await generation.run('text', write)))

  async function askForText() {
    if (pricing.value || !lock.tryClickLock(600)) return
    if (!eraComplete()) return show('请先完成所有时代维度设定')
    pricing.value = true
    const question = await priceQuestion('text', worldIdOf(plan))
    pricing.value = false
    if (question && isWanted()) await start(question, writeNamed)
  }

  const askForAnother = () =>
    start({ title: '提示', text: '确认重新生成？将消耗相应字数', confirmText: '确定' }, writeNamed)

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
    isWritten: computed(() => Boolean(plan.creationResult.description)),
    running,
    busy: computed(() => pricing.value || running.value),
    askForText,
    askForAnother,
    backToConfig: () => go('idle', 600),
    backToArchive: () => go('text_done', 600),
    /** From the steps, where the world may have got another name. */
    continueArchive: async () => void ((await isNameFine()) && go('text_done', 600)),
    confirmArchive,
  }
}
