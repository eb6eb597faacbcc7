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
import { viewOf } from './select/grid-view'
import { submitPlay } from './submit-play'
import { useAllPages } from './useAllPages'
import type { Draft } from './useDrafts'
import { useReturn } from './useReturn'

export type Adventure = ReturnType<typeof useAdventure>

/** A picture, and where its story is found. */
interface Result {
  picture: string
  task_id: Id
  log_id: Id
  /** Of an earlier one. */
  name?: string
  /** The service has no story to it. */
  isMute?: boolean
}
type Screen = 'select' | 'config' | 'generating' | 'flip' | 'story' | 'error'

interface Options {
  characterId: Id
  play: GuguPlay
  draft: Draft
  /** It is back: with what it has brought. */
  onDone: (points: Partial<GuguPoints> | undefined) => void
}

const lostText = '本次奇遇TA不小心走丢了，已经全额退款，请再试一次吧'
const slowText = '生成时间较长，完成后可在「生成记录」中查看'
const unknownText = (reason: string) =>
  `奇遇可能已经开始（${reason || '网络中断'}）。用同样的选择再试一次不会重复扣费，完成后也可在「生成记录」中查看`

/** What can be wished for may come as numbers, and is sent as text. */
const readField = (field: PlayParam) => ({
  ...field,
  options: listOrEmpty(field.options).map(String),
  default: String(field.default ?? ''),
})

/** One visit to an adventure: what is chosen and wished for it, the wait, and what comes of it. */
export function useAdventure({ characterId: character_id, play, draft, onDone }: Options) {
  const screen = ref<Screen>('select')
  const show = (next: Screen) => void (screen.value = next)
  const isWanted = useStillWanted()
  const cost = play.cost_words || DEFAULT_PLAY_COST
  const fields = play.has_params ? listOrEmpty<PlayParam>(play.param_config).map(readField) : []

  const past = useAllPages<GuguPlayResult>((page) =>
    api.getGuguPlayResults({ play_id: play.id, character_id, ...page }),
  )
  const views = reactive({ past: viewOf(), album: viewOf() })
  const portraitId = ref<Id>()
  const album = useAllPages<Portrait>(
    (page) => api.getGuguPlayAlbum({ character_id, ...page }),
    (rows) => {
      const is = (wanted?: Id) => (row: Portrait) => isSameId(row.id, wanted)
      if (rows.some(is(portraitId.value))) return
      // What may be paid for already is sent again as it was.
      const isShown = ({ is_display }: Portrait) => Boolean(Number(is_display))
      const chosen = rows.find(is(draft.sent?.portrait_id)) ?? rows.find(isShown) ?? rows[0]
      portraitId.value = chosen?.id
      if (chosen) views.album = viewOf(rows.indexOf(chosen))
    },
  )

  const result = ref<Result>()
  const problem = ref({ title: '', text: '' })
  function fail(text: string, title = '奇遇走丢了') {
    problem.value = { title, text }
    screen.value = 'error'
  }

  function choose() {
    screen.value = 'select'
    result.value = undefined
    void past.load()
    void album.load()
  }

  /** Of the price, which is asked above the screen that led there. */
  const asking = ref(false)
  const submitting = ref(false)
  const ask = (wanted = true) => void (submitting.value || (asking.value = wanted))

  function begin() {
    if (!portraitId.value) return
    if (!fields.length) return ask()
    for (const { key, type, options, default: usual } of fields) {
      const wish = String(draft.params[key] ?? '')
      // What may be paid for already is sent again as it was.
      const isOffered = type !== 'select' || options.includes(wish) || draft.sent
      draft.params[key] = (isOffered && wish) || usual
    }
    screen.value = 'config'
  }

  const waitFor = useReturn()
  async function travel(task_id: Id, log_id: Id) {
    screen.value = 'generating'
    const end = await waitFor(task_id)
    if (end?.state === 'slow') fail(slowText, '奇遇还在路上')
    if (end?.state === 'lost') fail(lostText)
    if (end?.state !== 'back') return
    const { data } = end
    result.value = {
      picture: data.result_image_url || data.image_url || '',
      task_id,
      log_id: data.log_id || log_id,
      isMute: Number(data.story_status) === 3,
    }
    screen.value = 'flip'
    onDone(data.gugu)
  }

  async function submit() {
    if (submitting.value || !portraitId.value) return
    submitting.value = true
    const order = { play_id: play.id, character_id, portrait_id: portraitId.value, params: draft.params }
    // Without a connection it never leaves.
    const isSent = navigator.onLine
    const submission = await submitPlay(order, draft)
    if (!isWanted()) return
    submitting.value = asking.value = false
    if (submission.state === 'taken') return travel(submission.task_id, submission.log_id)
    // That a login has ended is said by the login page.
    if (!hasLoginToken()) return
    if (submission.state === 'unknown') return fail(isSent ? unknownText(submission.reason) : networkText)
    fail(submission.reason || '生成失败，请重试')
    if (submission.needsWords) promptPurchase('words', submission.reason)
  }

  function reopen(row: GuguPlayResult) {
    result.value = {
      picture: row.result_image_url || row.result_thumb_url || '',
      task_id: row.task_id || 0,
      log_id: row.id || 0,
      name: row.play_name,
    }
    screen.value = 'flip'
  }

  const pickPortrait = (id: Id) => void (portraitId.value = id)

  choose()
  return reactive({
    characterId: character_id,
    play,
    cost,
    fields,
    draft,
    screen,
    title: computed(() => result.value?.name || play.name || '咕咕奇遇'),
    past,
    album,
    views,
    portraitId,
    result,
    problem,
    asking,
    submitting,
    isBusy: computed(() => submitting.value || screen.value === 'generating'),
    isWanted,
    show,
    pickPortrait,
    ask,
    begin,
    submit,
    choose,
    reopen,
  })
}
