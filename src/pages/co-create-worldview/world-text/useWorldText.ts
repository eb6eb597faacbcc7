import { computed } from 'vue'
import { api } from '@/api'
import { incompleteResultText } from '@/api/failure-keywords'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import type { useModeration } from '@/composables/useModeration'
import { failureReporter } from '../failure-reporter'
import { stepNumbers, worldIdOf, type WorldPlan } from '../plan'
import { confirmRegeneration, confirmReplacement, confirmPrice } from '../result/price-question'
import { loadStoredWorld } from '../result/stored-world'
import type { Generation } from '../result/useGeneration'
import { useWorldRequest } from '../result/useWorldRequest'
import type { useClickLock } from '../useClickLock'
import { buildWorldArchive, isBlank, parseGeneratedText } from './world-text'

export const maxNameLength = 20

/** Messages for a failed generation. They differ between the first text of a world and later ones. */
const failureTexts = {
  first: { refusedPrefix: '文案生成失败: ', defaultReason: '未知错误', failedPrefix: '文案生成出错: ' },
  another: { refusedPrefix: '生成失败：', defaultReason: '网络错误', failedPrefix: '' },
}

type TextReply = ApiReply<{ description?: string; worldview_id?: Id }>

interface WorldTextOptions {
  eraComplete: () => boolean
  generation: Generation
  clickLock: ReturnType<typeof useClickLock>
  moderateTexts: ReturnType<typeof useModeration>['moderateTexts']
  showMessage: (text: string) => void
  /**
   * Stores the plan (the state of the wizard) on the device at once, even if the user left the page while AI was
   * writing.
   */
  storePlan: () => void
}

/**
 * The text that describes the world (世界观档案). AI writes it, the user edits it, and it is published with
 * the world.
 */
export function useWorldText(plan: WorldPlan, options: WorldTextOptions) {
  const { eraComplete, generation, clickLock, moderateTexts, showMessage, storePlan } = options
  const {
    isWanted,
    busy,
    running: generatingText,
    confirmAndSend,
    waitForEarlierReply,
    findPendingResult,
  } = useWorldRequest('text', plan, {
    findResult: findText,
    showMessage,
  })
  const text = computed(() => buildWorldArchive(plan.archive))

  async function checkName() {
    const name = plan.worldName.trim()
    if (name && name.length <= maxNameLength)
      return moderateTexts(
        [{ text: name, label: '世界名称' }],
        '检测到世界名称中存在不合规内容，请修改后再继续：',
      )
    showMessage(name ? '世界名称不能超过20个字' : '请为你的世界起一个名字')
    return false
  }

  const reportFailure = failureReporter(isWanted, showMessage)

  /**
   * Called if the reply to a request for the text was lost. The service stores the text with the world, so the world
   * is loaded to look for it.
   */
  async function findText(): Promise<TextReply | undefined> {
    const { description } = await loadStoredWorld(plan)
    const text = description?.trim()
    const isNew = text && text !== plan.creationResult.description?.trim()
    return isNew ? { code: 200, data: { description } } : undefined
  }

  function setText(description: unknown) {
    plan.archive = parseGeneratedText(String(description))
    plan.creationResult.description = String(description)
  }

  /**
   * Waits until AI has written a description of the world, and replaces the old description with it. If that fails,
   * the old description stays and the user is told why.
   */
  async function applyReply(pendingReply: Promise<TextReply | undefined>) {
    const isFirst = plan.resultPhase === 'idle'
    const { refusedPrefix, defaultReason, failedPrefix } = failureTexts[isFirst ? 'first' : 'another']
    try {
      const reply = await pendingReply
      if (!reply) return
      const { description, worldview_id } = replyData(reply)
      if (!isSuccess(reply)) await reportFailure(replyText(reply, defaultReason), refusedPrefix)
      else if (!description) await reportFailure(incompleteResultText, failedPrefix)
      else {
        if (isFirst && worldview_id) plan.creationResult.worldview_id = worldview_id
        setText(description)
      }
    } catch (failure) {
      await reportFailure(readableReason(failure) || '操作失败', failedPrefix)
    }
    if (isFirst) plan.resultPhase = 'text_done'
    // The page only stores changes of the plan while it is open. The user may have left it, so store the plan here.
    storePlan()
  }

  const requestBody = () => ({
    worldview_id: worldIdOf(plan) ?? 0,
    worldview_name: plan.worldName,
    config: JSON.stringify(plan.config),
  })
  function confirmAndWrite(confirm: () => Promise<boolean>) {
    /**
     * The world's text when the request was sent. The user has agreed to replace this text. So if the reply is lost
     * and the new text is found on the service, the app only asks again if the user has edited the old text since.
     */
    let previousText: string | undefined
    return applyReply(
      confirmAndSend(
        async () => (await confirm()) && checkName(),
        (paidRequest) => {
          previousText = text.value
          return generation.runWithWaitScreen('text', () => api.generateWorldText(requestBody(), paidRequest))
        },
        () => isBlank(plan.archive) || text.value === previousText || (isWanted() && confirmReplacement()),
      ),
    )
  }

  /**
   * Called when the page opens. If AI is still writing the world's text, waits for it. If the reply was lost, looks
   * for the text on the service, and uses it if the text on the page is empty.
   */
  async function resume() {
    const pendingReply = waitForEarlierReply()
    if (pendingReply) return applyReply(generation.runWithWaitScreen('text', () => pendingReply))
    const mayReplaceText = () => isBlank(plan.archive) && !generation.runningKind.value
    const foundReply = await findPendingResult(mayReplaceText).catch(() => undefined)
    if (!foundReply) return
    setText(replyData(foundReply).description)
    // In an earlier step there may be changes that are not saved yet. The last step has a button that opens the text.
    if (plan.currentStep === stepNumbers.confirm) plan.resultPhase = 'text_done'
    storePlan()
  }

  async function generateText() {
    if (!clickLock.tryClickLock(600)) return
    if (!eraComplete()) return showMessage('请先完成所有时代维度设定')
    await confirmAndWrite(() => confirmPrice('text', plan, isWanted))
  }

  function openPhase(phase: WorldPlan['resultPhase'], ms: number) {
    if (clickLock.tryClickLock(ms)) plan.resultPhase = phase
  }

  /**
   * Goes on to publishing. A world without a description is refused, since a published world can no longer be edited.
   */
  function confirmArchive() {
    if (isBlank(plan.archive)) showMessage('世界观档案还是空的，请先填写或重新生成')
    else openPhase('finalize', 1500)
  }

  return {
    resume,
    text,
    /** Whether AI has written the description of the world. Stays true if the user edits it. */
    isWrittenByAi: computed(() => Boolean(plan.creationResult.description)),
    generatingText,
    busy,
    generateText,
    regenerateText: () => confirmAndWrite(() => confirmRegeneration('text', plan)),
    backToConfig: () => openPhase('idle', 600),
    backToArchive: () => openPhase('text_done', 600),
    /**
     * Returns to the editor for the world's description, after the user has gone back to the steps of the wizard.
     * They may have renamed the world there, so its name is checked.
     */
    reopenText: async () => {
      if (await checkName()) openPhase('text_done', 600)
    },
    confirmArchive,
  }
}
