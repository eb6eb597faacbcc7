import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { networkText } from '@/api/failure-keywords'
import type { GuguPlay, GuguPlayResult, GuguPoints, PlayParam } from '@/api/records/gugu'
import type { Portrait } from '@/api/records/oc-character'
import type { Id } from '@/api/records/reply'
import { isSameId, listOrEmpty } from '@/api/replies'
import { DEFAULT_PLAY_COST } from '@/components/character/gugu'
import { useStillWanted } from '@/composables/useStillWanted'
import { hasLoginToken } from '@/shell/login-gates'
import { promptPurchase } from '@/shell/purchase-prompts'
import { gridViewAt } from './select/grid-view'
import { submitPlay } from './start-adventure'
import { useAllPages } from './useAllPages'
import type { Draft } from './useDrafts'
import { useTaskResult } from './useTaskResult'

export type Adventure = ReturnType<typeof useAdventure>

/** The image that AI has generated for an adventure, with the ids that are needed to load its story. */
interface Result {
  picture: string
  task_id: Id
  log_id: Id
  /** The title of the dialog while it shows an earlier result. Missing for a new result. */
  dialogTitle?: string
  hasNoStory?: boolean
}
type Screen = 'select' | 'config' | 'generating' | 'flip' | 'story' | 'error'

interface Options {
  characterId: Id
  adventureType: GuguPlay
  draft: Draft
  /** Called when the image has been generated, with the points (咕咕值) that the reply contains. */
  onDone: (points: Partial<GuguPoints> | undefined) => void
}

const failedText = '本次奇遇TA不小心走丢了，已经全额退款，请再试一次吧'
const slowText = '生成时间较长，完成后可在「生成记录」中查看'
const unknownText = (reason: string) =>
  `奇遇可能已经开始（${reason || '网络中断'}）。用同样的选择再试一次不会重复扣费，完成后也可在「生成记录」中查看`

/** The service may send options and default values as numbers, but the form needs texts. */
const readField = (field: PlayParam) => ({
  ...field,
  options: listOrEmpty(field.options).map(String),
  default: String(field.default ?? ''),
})

/**
 * An adventure (咕咕奇遇) in its dialog: the user chooses a portrait of the character, and AI creates an image and a
 * story.
 */
export function useAdventure({ characterId: character_id, adventureType, draft, onDone }: Options) {
  const screen = ref<Screen>('select')
  const showScreen = (next: Screen) => void (screen.value = next)
  const isWanted = useStillWanted()
  const cost = adventureType.cost_words || DEFAULT_PLAY_COST
  const fields = adventureType.has_params
    ? listOrEmpty<PlayParam>(adventureType.param_config).map(readField)
    : []

  const pastResults = useAllPages<GuguPlayResult>((page) =>
    api.getGuguPlayResults({ play_id: adventureType.id, character_id, ...page }),
  )
  const gridViews = reactive({ pastResults: gridViewAt(), album: gridViewAt() })
  const portraitId = ref<Id>()
  const album = useAllPages<Portrait>(
    (page) => api.getGuguPlayAlbum({ character_id, ...page }),
    (rows) => {
      const hasId = (wanted?: Id) => (row: Portrait) => isSameId(row.id, wanted)
      if (rows.some(hasId(portraitId.value))) return
      // If the last request was not accepted, select the portrait of that request again. A retry with another portrait
      // would count as a new request and be charged.
      const isDisplayed = ({ is_display }: Portrait) => Boolean(Number(is_display))
      const chosen = rows.find(hasId(draft.portraitId)) ?? rows.find(isDisplayed) ?? rows[0]
      portraitId.value = chosen?.id
      if (chosen) gridViews.album = gridViewAt(rows.indexOf(chosen))
    },
  )

  const result = ref<Result>()
  const problem = ref({ title: '', text: '' })
  function showError(text: string, title = '奇遇走丢了') {
    problem.value = { title, text }
    screen.value = 'error'
  }

  function startOver() {
    screen.value = 'select'
    result.value = undefined
    void pastResults.load()
    void album.load()
  }

  const isPriceShown = ref(false)
  const submitting = ref(false)
  const setPriceShown = (isShown = true) => void (submitting.value || (isPriceShown.value = isShown))

  function showConfigOrPrice() {
    if (!portraitId.value) return
    if (!fields.length) return setPriceShown()
    for (const { key, type, options, default: defaultValue } of fields) {
      const value = String(draft.params[key] ?? '')
      // If an option is no longer offered, use the default instead. But while the last request has no reply, keep its
      // options: a retry with the same options is not charged again.
      const isOffered = type !== 'select' || options.includes(value) || draft.sent.length
      draft.params[key] = (isOffered && value) || defaultValue
    }
    screen.value = 'config'
  }

  const waitForResult = useTaskResult()
  async function showResult(task_id: Id, log_id: Id) {
    screen.value = 'generating'
    const taskResult = await waitForResult(task_id)
    if (taskResult?.state === 'slow') showError(slowText, '奇遇还在路上')
    if (taskResult?.state === 'failed') showError(failedText)
    if (taskResult?.state !== 'done') return
    const { task } = taskResult
    result.value = {
      picture: task.result_image_url || task.image_url || '',
      task_id,
      log_id: task.log_id || log_id,
      hasNoStory: Number(task.story_status) === 3,
    }
    screen.value = 'flip'
    onDone(task.gugu)
  }

  async function submit() {
    if (submitting.value || !portraitId.value) return
    submitting.value = true
    const request = {
      play_id: adventureType.id,
      character_id,
      portrait_id: portraitId.value,
      params: draft.params,
    }
    // Offline the request never leaves the phone, so the user has certainly not been charged.
    const isSent = navigator.onLine
    const submission = await submitPlay(request, draft)
    if (!isWanted()) return
    submitting.value = isPriceShown.value = false
    if (submission.state === 'accepted') return showResult(submission.task_id, submission.log_id)
    // The user needs no message if the login has expired: the login page has opened and says so.
    if (!hasLoginToken()) return
    if (submission.state === 'unknown')
      return showError(isSent ? unknownText(submission.reason) : networkText)
    showError(submission.reason || '生成失败，请重试')
    if (submission.needsCredits) promptPurchase('credits', submission.reason)
  }

  function openPastResult(row: GuguPlayResult) {
    result.value = {
      picture: row.result_image_url || row.result_thumb_url || '',
      task_id: row.task_id || 0,
      log_id: row.id || 0,
      dialogTitle: row.play_name,
    }
    screen.value = 'flip'
  }

  const pickPortrait = (id: Id) => void (portraitId.value = id)

  startOver()
  return reactive({
    characterId: character_id,
    adventureType,
    cost,
    fields,
    draft,
    screen,
    title: computed(() => result.value?.dialogTitle || adventureType.name || '咕咕奇遇'),
    pastResults,
    album,
    gridViews,
    portraitId,
    result,
    problem,
    isPriceShown,
    submitting,
    isBusy: computed(() => submitting.value || screen.value === 'generating'),
    isWanted,
    showScreen,
    pickPortrait,
    setPriceShown,
    showConfigOrPrice,
    submit,
    startOver,
    openPastResult,
  })
}
