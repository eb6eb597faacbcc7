import { accepted } from '@/api/replies'
import type { ApiReply } from '@/api/records/reply'
import { imageIn, submitImageTask, useImageTask } from '@/composables/useImageTask'
import { isBlank } from '../archive/archive-text'
import { failureTeller } from '../failure-teller'
import { stepOf, worldIdOf, type WorldPlan } from '../plan'
import { agreeToAnother, agreeToPrice } from '../result/price-question'
import { storedWorld } from '../result/stored-world'
import type { Generation } from '../result/useGeneration'
import { useWorldOrder } from '../result/useWorldOrder'
import type { useClickLock } from '../useClickLock'

const minute = 60_000
/** For which its author waits at a time, and after which the service has to have drawn it. */
const patience = 5 * minute
const longest = 30 * minute

interface Needs {
  generation: Generation
  lock: ReturnType<typeof useClickLock>
  show: (text: string) => void
  /** Stores the plan now. */
  keep: () => void
}

/** The map is drawn for minutes, and paid when it begins: until it has come, the plan remembers its task. */
export function useWorldMap(plan: WorldPlan, { generation, lock, show, keep }: Needs) {
  const { isWanted, busy, order, ordered } = useWorldOrder('map', plan, { find: findMap, show })
  const { pollImageTask } = useImageTask()
  const isFirst = () => plan.resultPhase === 'idle'

  function take(data: Record<string, any>) {
    // A map that comes late may find another style chosen.
    if (plan.mapTask) plan.config.map_style = plan.mapTask.style
    plan.mapTask = null
    const map_url = imageIn(data)
    if (!map_url) return show(`地图生成失败${isFirst() ? ': ' : '：'}未返回图片`)
    plan.creationResult = { ...plan.creationResult, map_url, worldview_id: worldIdOf(plan)! }
    if (isFirst()) plan.currentStep = stepOf.confirm
    else plan.resultPhase = isBlank(plan.archive) ? 'text_done' : 'complete'
  }

  const tellFailure = failureTeller(isWanted, show)
  const tell = (message: string) => tellFailure(message, isFirst() ? '地图生成出错: ' : '')

  async function waitForMap() {
    const { id, until } = plan.mapTask!
    const outcome = await pollImageTask(id, Math.min(patience, until - Date.now()))
    if (outcome.ok) return take(outcome.data)
    if (outcome.error === 'cancelled') return
    const isLate = outcome.error === 'timeout' && (Date.now() < until || outcome.isUnknown)
    if (isLate) return tell('timeout，地图可能稍后完成，再次生成时会先为您取回')
    plan.mapTask = null
    await tell(outcome.error || '生成失败')
  }
  const awaitMap = () => generation.run('map', waitForMap)

  /** Of the last one, where nobody knows whether it was begun. */
  async function findMap(): Promise<ApiReply | undefined> {
    const { map_image_original: map_url } = await storedWorld(plan)
    const isNew = map_url && map_url !== plan.creationResult.map_url
    return isNew ? { code: 200, data: { map_url } } : undefined
  }

  /** The service has begun one, or it was found. */
  async function receive({ data }: ApiReply, style: WorldPlan['config']['map_style']) {
    if (!data.task_id) return take(data)
    plan.mapTask = { id: data.task_id, style, until: Date.now() + longest }
    keep()
    if (isWanted()) await awaitMap()
  }

  /** One that is being drawn is waited for instead of being paid for again. */
  async function draw(agree: () => Promise<boolean>) {
    if (plan.mapTask) return awaitMap()
    const { map_style } = plan.config
    const params = { action: 'generate_map', worldview_id: worldIdOf(plan), map_style }
    try {
      const reply = await order(agree, (order) =>
        generation.run('map', () => submitImageTask({ type: 'map', params }, order)),
      )
      if (reply) await receive(reply, map_style)
    } catch (failure: any) {
      await tell(failure.message)
    }
  }

  function askForMap() {
    if (!lock.tryClickLock(600)) return
    if (plan.config.map_style === null) return show('请先选择地图风格')
    void draw(() => agreeToPrice('map', plan, isWanted))
  }

  /** The page was left while its map was being drawn. */
  async function resume() {
    const begun = ordered()
    const reply = begun && (await generation.run('map', () => begun).catch(() => undefined))
    if (accepted(reply)) await receive(reply!, plan.config.map_style)
    else if (plan.mapTask) await awaitMap()
  }

  return { busy, askForMap, askForAnother: () => draw(agreeToAnother), resume }
}
