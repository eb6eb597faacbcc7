import type { ImageTask } from '@/api/records/image-task'
import type { ApiReply, Id } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import type { PaidRequest } from '@/composables/create-paid-request'
import { imageUrlIn, submitImageTask, useImageTask, type ImageOutcome } from '@/composables/useImageTask'
import { showConfirm } from '@/shell/dialogs'
import { isBlank } from '../archive/archive-text'
import { failureReporter } from '../failure-reporter'
import { stepOf, worldIdOf, type WorldPlan } from '../plan'
import { confirmRegeneration, confirmPrice } from '../result/price-question'
import { loadStoredWorld } from '../result/stored-world'
import type { Generation } from '../result/useGeneration'
import { useWorldRequest } from '../result/useWorldRequest'
import type { useClickLock } from '../useClickLock'

const minute = 60_000
/** For which its author waits at a time, and after which they may rather pay for another one. */
const patience = 5 * minute
const longest = 30 * minute
const lateText = 'timeout，地图可能稍后完成，再次生成时会先为您取回'
const lateQuestion = '上一张地图还没有画好，可能仍在绘制。再次生成会另外扣费。'

/** A map, or the task that draws it. */
type MapReply = ApiReply<ImageTask & { task_id?: Id }>
type MapTask = NonNullable<WorldPlan['mapTask']>

interface Needs {
  generation: Generation
  lock: ReturnType<typeof useClickLock>
  show: (text: string) => void
  /** Stores the plan now. */
  storePlan: () => void
}

/** The map is drawn for minutes, and paid when it begins: until it has come, the plan remembers its task. */
export function useWorldMap(plan: WorldPlan, { generation, lock, show, storePlan }: Needs) {
  const { isWanted, busy, confirmAndSend, runningRequest } = useWorldRequest('map', plan, {
    find: findMap,
    show,
  })
  const { waitForImage } = useImageTask()
  const isFirst = () => plan.resultPhase === 'idle'

  function take(data: ImageTask) {
    // A map that comes late may find another style chosen.
    if (plan.mapTask) plan.config.map_style = plan.mapTask.style
    plan.mapTask = null
    const map_url = imageUrlIn(data)
    if (!map_url) return show(`地图生成失败${isFirst() ? ': ' : '：'}未返回图片`)
    plan.creationResult = { ...plan.creationResult, map_url, worldview_id: worldIdOf(plan)! }
    if (isFirst()) plan.currentStep = stepOf.confirm
    else plan.resultPhase = isBlank(plan.archive) ? 'text_done' : 'complete'
  }

  const tellFailure = failureReporter(isWanted, show)
  const tell = (message: string) => tellFailure(message, isFirst() ? '地图生成出错: ' : '')

  /** The service forgets its tasks, but not what has come of them. */
  async function poll({ id, until }: MapTask): Promise<ImageOutcome> {
    const outcome = await waitForImage(id, Math.min(patience, until - Date.now()))
    if (outcome.ok || !outcome.isGone) return outcome
    return findMap().then(
      (found) => (found ? { ok: true, data: replyData(found) } : outcome),
      () => ({ ok: false, error: 'timeout', late: 'unknown' }),
    )
  }

  /** Resolves with how it stands when its time is over. */
  async function waitForMap() {
    const outcome = await poll(plan.mapTask!)
    if (outcome.ok) return void take(outcome.data)
    if (!outcome.late && outcome.error !== 'cancelled') {
      plan.mapTask = null
      await tell(outcome.error || '生成失败')
    }
    return outcome.late
  }
  const awaitMap = () => generation.run('map', waitForMap)
  const awaitAndTell = async () => void ((await awaitMap()) && tell(lateText))

  /** Of the last one, where nobody knows whether it was begun. */
  async function findMap(): Promise<MapReply | undefined> {
    const { map_image_original, map_image_cover } = await loadStoredWorld(plan)
    const last = plan.creationResult.map_url
    // The cover may be the last map at another address.
    const map_url = map_image_original || (!last && map_image_cover)
    return map_url && map_url !== last ? { code: 200, data: { map_url } } : undefined
  }

  /** What the service says to an order: it has begun a map, or one was found. */
  async function receive(answer: Promise<MapReply | undefined>) {
    try {
      const reply = await answer
      if (!reply) return
      const { task_id, ...map } = replyData(reply)
      if (!task_id) return take(map)
      plan.mapTask = { id: task_id, style: plan.config.map_style, until: Date.now() + longest }
      storePlan()
      if (isWanted()) await awaitAndTell()
    } catch (failure: any) {
      await tell(failure.message)
    }
  }

  /** One that is being drawn is waited for; false where its author would rather have another one. */
  async function waitsForLast({ until }: MapTask) {
    const late = await awaitMap()
    if (late === 'drawn' && Date.now() > until)
      return !(await showConfirm(lateQuestion, { confirmText: '仍要生成', cancelText: '再等等' }))
    if (late) await tell(lateText)
    return true
  }

  async function draw(agree: () => Promise<boolean>) {
    if (plan.mapTask && (await waitsForLast(plan.mapTask))) return
    const submit = (paidRequest: PaidRequest) => {
      const { map_style } = plan.config
      const params = { action: 'generate_map', worldview_id: worldIdOf(plan), map_style }
      return submitImageTask({ type: 'map', params }, paidRequest)
    }
    await receive(confirmAndSend(agree, (paidRequest) => generation.run('map', () => submit(paidRequest))))
  }

  function generateMap() {
    if (!lock.tryClickLock(600)) return
    if (plan.config.map_style === null) return show('请先选择地图风格')
    void draw(() => confirmPrice('map', plan, isWanted))
  }

  /** The page was left while its map was being drawn. */
  async function resume() {
    const begun = runningRequest()
    if (begun) await receive(generation.run('map', () => begun))
    else if (plan.mapTask) await awaitAndTell()
  }

  return { busy, generateMap, regenerateMap: () => draw(confirmRegeneration), resume }
}
