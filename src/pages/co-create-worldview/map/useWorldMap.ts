import type { ImageTask } from '@/api/records/image-task'
import type { ApiReply, Id } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import type { PaidRequest } from '@/composables/create-paid-request'
import { imageUrlIn, submitImageTask, useImageTask, type ImageOutcome } from '@/composables/useImageTask'
import { showConfirm } from '@/shell/dialogs'
import { isBlank } from '../world-text/world-text'
import { failureReporter } from '../failure-reporter'
import { stepNumbers, worldIdOf, type WorldPlan } from '../plan'
import { confirmRegeneration, confirmPrice } from '../result/price-question'
import { loadStoredWorld } from '../result/stored-world'
import type { Generation } from '../result/useGeneration'
import { useWorldRequest } from '../result/useWorldRequest'
import type { useClickLock } from '../useClickLock'

const minuteMs = 60_000
/** How long the page waits for the map before it tells the user that the map is late. */
const maxWaitMs = 5 * minuteMs
/** After this time the user may pay for another map, even if the service is still drawing the first one. */
const maxDrawingMs = 30 * minuteMs
const lateText = 'timeout，地图可能稍后完成，再次生成时会先为您取回'
const lateQuestion = '上一张地图还没有画好，可能仍在绘制。再次生成会另外扣费。'

/** The reply to a request for a map holds the map itself, or the id of the task that draws it. */
type MapReply = ApiReply<ImageTask & { task_id?: Id }>
type MapTask = NonNullable<WorldPlan['mapTask']>

interface WorldMapOptions {
  generation: Generation
  clickLock: ReturnType<typeof useClickLock>
  showMessage: (text: string) => void
  /**
   * Stores the plan (the state of the wizard) on the device at once, even if the user left the page while the map was
   * being drawn.
   */
  storePlan: () => void
}

/**
 * The map of the world. Drawing it takes minutes and is charged at the beginning, so the plan stores the id of the
 * drawing task until the map has arrived or failed.
 */
export function useWorldMap(
  plan: WorldPlan,
  { generation, clickLock, showMessage, storePlan }: WorldMapOptions,
) {
  const { isWanted, busy, confirmAndSend, waitForEarlierReply } = useWorldRequest('map', plan, {
    findResult: findMap,
    showMessage,
  })
  const { pollImageTask } = useImageTask()
  const isFirstMap = () => plan.resultPhase === 'idle'

  function applyMap(data: ImageTask) {
    // The user may have chosen another style while the map was drawn. Go back to the style of the map.
    if (plan.mapTask) plan.config.map_style = plan.mapTask.style
    plan.mapTask = null
    const map_url = imageUrlIn(data)
    if (!map_url) return showMessage(`地图生成失败${isFirstMap() ? ': ' : '：'}未返回图片`)
    plan.creationResult = { ...plan.creationResult, map_url, worldview_id: worldIdOf(plan)! }
    if (!isFirstMap()) plan.resultPhase = isBlank(plan.archive) ? 'text_done' : 'complete'
    // If the map was late, the user may have gone back to the rules or continents. Their changes are only saved when
    // the user leaves the geography step, so do not skip that step.
    else if (plan.currentStep === stepNumbers.style) plan.currentStep = stepNumbers.confirm
  }

  const reportWithPrefix = failureReporter(isWanted, showMessage)
  const reportFailure = (message: string) => reportWithPrefix(message, isFirstMap() ? '地图生成出错: ' : '')

  /**
   * Waits until the service has drawn the map. If the service has already deleted the task, the map may still be
   * found in the stored world.
   */
  async function waitForTask({ id, until }: MapTask): Promise<ImageOutcome> {
    const outcome = await pollImageTask(id, Math.min(maxWaitMs, until - Date.now()))
    if (outcome.ok || !outcome.isGone) return outcome
    return findMap().then(
      (found) => (found ? { ok: true, data: replyData(found) } : outcome),
      () => ({ ok: false, error: 'timeout', stateAtTimeout: 'unknown' }),
    )
  }

  /**
   * Waits until the map has arrived or failed. After a timeout, resolves with `drawing` if the service is still
   * working on the map, and with `unknown` if the service could not be reached.
   */
  async function waitForMap() {
    const outcome = await waitForTask(plan.mapTask!)
    if (outcome.ok) return void applyMap(outcome.data)
    if (!outcome.stateAtTimeout && outcome.error !== 'cancelled') {
      plan.mapTask = null
      await reportFailure(outcome.error || '生成失败')
    }
    return outcome.stateAtTimeout
  }
  const showWaitForMap = () => generation.runWithWaitScreen('map', waitForMap)
  async function showWaitAndReport() {
    if (await showWaitForMap()) void reportFailure(lateText)
  }

  /**
   * Called if the reply to a request for a map was lost, or if the service has already deleted the drawing task. The
   * service stores the map with the world, so the world is loaded to look for it.
   */
  async function findMap(): Promise<MapReply | undefined> {
    const { map_image_original, map_image_cover } = await loadStoredWorld(plan)
    const previousUrl = plan.creationResult.map_url
    // `map_image_cover` may be the previous map at another URL, so it is only used if there was no map before.
    const map_url = map_image_original || (!previousUrl && map_image_cover)
    return map_url && map_url !== previousUrl ? { code: 200, data: { map_url } } : undefined
  }

  /**
   * Handles the reply to a request for a map. If the service has already drawn the map, shows it. Otherwise the reply
   * holds the id of the drawing task: the plan stores this id, and the app waits for the map.
   */
  async function applyReply(pendingReply: Promise<MapReply | undefined>) {
    try {
      const reply = await pendingReply
      if (!reply) return
      const { task_id, ...map } = replyData(reply)
      if (!task_id) return applyMap(map)
      plan.mapTask = { id: task_id, style: plan.config.map_style, until: Date.now() + maxDrawingMs }
      storePlan()
      if (isWanted()) await showWaitAndReport()
    } catch (failure: any) {
      await reportFailure(failure.message)
    }
  }

  /**
   * Waits for the map that is already being drawn. Resolves with false if the user would rather pay for another one.
   */
  async function waitForPreviousMap({ until }: MapTask) {
    const late = await showWaitForMap()
    if (late === 'drawing' && Date.now() > until)
      return !(await showConfirm(lateQuestion, { confirmText: '仍要生成', cancelText: '再等等' }))
    if (late) await reportFailure(lateText)
    return true
  }

  async function requestMap(confirm: () => Promise<boolean>) {
    if (plan.mapTask && (await waitForPreviousMap(plan.mapTask))) return
    const submit = (paidRequest: PaidRequest) => {
      const { map_style } = plan.config
      const params = { action: 'generate_map', worldview_id: worldIdOf(plan), map_style }
      return submitImageTask({ type: 'map', params }, paidRequest)
    }
    await applyReply(
      confirmAndSend(confirm, (paidRequest) =>
        generation.runWithWaitScreen('map', () => submit(paidRequest)),
      ),
    )
  }

  function generateMap() {
    if (!clickLock.tryClickLock(600)) return
    if (plan.config.map_style === null) return showMessage('请先选择地图风格')
    void requestMap(() => confirmPrice('map', plan, isWanted))
  }

  /** Called when the page opens. Waits for a map that was still being drawn when the user left. */
  async function resume() {
    const pendingReply = waitForEarlierReply()
    if (pendingReply) await applyReply(generation.runWithWaitScreen('map', () => pendingReply))
    else if (plan.mapTask) await showWaitAndReport()
  }

  return {
    busy,
    generateMap,
    regenerateMap: () => requestMap(() => confirmRegeneration('map', plan)),
    resume,
  }
}
