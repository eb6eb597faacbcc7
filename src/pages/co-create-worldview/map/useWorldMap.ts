import { ref } from 'vue'
import { isUnanswered } from '@/api/answers'
import { imageIn, lookAtImageTask, submitImageTask, useImageTask } from '@/composables/useImageTask'
import { usePaidRun, type Question } from '@/composables/usePaidRun'
import { useStillWanted } from '@/composables/useStillWanted'
import { isBlank } from '../archive/archive-text'
import { failureTeller } from '../failure-teller'
import { worldIdOf, type WorldPlan } from '../plan'
import { priceQuestion } from '../result/price-question'
import { storedWorld } from '../result/stored-world'
import type { Generation } from '../result/useGeneration'
import type { useClickLock } from '../useClickLock'

const patience = 300_000

interface Needs {
  generation: Generation
  lock: ReturnType<typeof useClickLock>
  show: (text: string) => void
  /** Stores the plan now. */
  keep: () => void
}

/** The map is drawn for minutes, and paid when it begins: until it has come, the plan remembers its task. */
export function useWorldMap(plan: WorldPlan, { generation, lock, show, keep }: Needs) {
  const isWanted = useStillWanted()
  const { start } = usePaidRun(isWanted)
  const { pollImageTask } = useImageTask()
  const asking = ref(false)
  const isFirst = () => plan.resultPhase === 'idle'

  function take(data: Record<string, any>) {
    // A map that comes late may find another style chosen.
    if (plan.mapTask) plan.config.map_style = plan.mapTask.style
    plan.mapTask = null
    plan.unanswered.map = false
    const map_url = imageIn(data)
    if (!map_url) return show(`地图生成失败${isFirst() ? ': ' : '：'}未返回图片`)
    plan.creationResult = { ...plan.creationResult, map_url, worldview_id: worldIdOf(plan)! }
    if (isFirst()) plan.currentStep = 4
    else plan.resultPhase = isBlank(plan.archive) ? 'text_done' : 'complete'
  }

  const tellFailure = failureTeller(isWanted, show)
  const tell = (message: string) => tellFailure(message, isFirst() ? '地图生成出错: ' : '')

  async function waitForMap() {
    const { id, until } = plan.mapTask!
    const outcome = await pollImageTask(id, until - Date.now())
    if (outcome.ok) return take(outcome.data)
    if (outcome.error === 'cancelled') return
    if (outcome.error === 'timeout') return tell('timeout，地图可能稍后完成，再次生成时会先为您取回')
    plan.mapTask = null
    await tell(outcome.error || '生成失败')
  }

  async function drawMap() {
    const { map_style } = plan.config
    const params = { action: 'generate_map', worldview_id: worldIdOf(plan), map_style }
    try {
      const id = await submitImageTask('map', params)
      plan.mapTask = { id, style: map_style, until: Date.now() + patience }
    } catch (failure: any) {
      plan.unanswered.map = isUnanswered(failure)
      const hint = plan.unanswered.map ? '。若地图稍后画好，再次生成时会先为您取回' : ''
      return tell(failure.message + hint)
    }
    keep()
    if (isWanted()) await waitForMap()
  }

  /** Of the last one, if it was given up or nobody knew whether it was begun. */
  async function lateMap() {
    if (plan.mapTask) {
      const outcome = await lookAtImageTask(plan.mapTask.id)
      return outcome?.ok ? outcome.data : undefined
    }
    const { map_image_original: map_url } = plan.unanswered.map ? await storedWorld(plan) : {}
    const isNew = map_url && map_url !== plan.creationResult.map_url
    return isNew ? { map_url } : undefined
  }

  /** True when it has come meanwhile, or nobody can say. */
  async function hasComeLate() {
    try {
      const data = await lateMap()
      if (!data) return false
      show('上一张地图已经画好，无需再次付费')
      take(data)
      return true
    } catch {
      show('暂时无法查询上一张地图，请稍后再试')
      return true
    }
  }

  /** Nothing is paid for before the last map is known to be missing. */
  async function askAndDraw(questionOf: () => Question | Promise<Question | null>) {
    if (asking.value) return
    asking.value = true
    const question = (await hasComeLate()) ? null : await questionOf()
    asking.value = false
    if (question && isWanted()) await start(question, () => generation.run('map', drawMap))
  }

  function askForMap() {
    if (!lock.tryClickLock(600)) return
    if (plan.config.map_style === null) return show('请先选择地图风格')
    void askAndDraw(() => priceQuestion('map', worldIdOf(plan)))
  }

  const askForAnother = () =>
    askAndDraw(() => ({ title: '提示', text: '确认重新生成？将消耗相应字数', confirmText: '确定' }))

  /** The page was left while its map was being drawn. */
  const resume = () => void (plan.mapTask && generation.run('map', waitForMap))

  return { asking, askForMap, askForAnother, resume }
}
