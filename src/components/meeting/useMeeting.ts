import { computed, markRaw, onScopeDispose, shallowReactive, toRef, type Ref } from 'vue'
import type { TrackedRequest, StillWanted } from '@/api/quote'
import type { LatestMeeting, MeetingResult } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import type { MeetingEntry } from '@/api/records/world-story'
import { hasSuccessCode, replyData, isSameId, numberOrZero, recordOrEmpty, replyText } from '@/api/replies'
import type { PaidRequestOptions } from '@/composables/create-paid-request'
import { earlierEntries, parseEntries, isFromUser, opinionEntry } from './entries'
import { useLatestTask, type MeetingStartReply } from './useLatestTask'
import {
  dataIfFound,
  useMeetingTask,
  type TaskCall,
  type TaskCalls,
  type TaskEnd,
  type TaskOptions,
} from './useMeetingTask'
import { useReplay } from './useReplay'
import { useWaitingMessages, type WaitingMessage } from './useWaitingMessages'

/** In characters. The service refuses longer opinions. */
export const maxOpinionLength = 200

export interface MeetingCalls extends TaskCalls {
  /** Starts a discussion. With a `parent_task_id` the characters continue the discussion of that task. */
  start: (
    more: { parent_task_id?: Id; user_opinion?: string },
    paidRequest: TrackedRequest,
  ) => Promise<MeetingStartReply>
  markRead: TaskCall
  /** Loads the user's latest discussion. Leave this out if the service has no such call. */
  findLatest?: () => Promise<ApiReply<{ task?: LatestMeeting | null }>>
}

/** A new discussion, or the continuation of the last one. */
export type DiscussionKind = 'opening' | 'continuation'

/**
 * The state of a meeting. Some wizards store it on the device, so that they can resume the meeting after a restart.
 */
export interface MeetingRecord {
  /** The latest task. It may still be running. */
  task_id: Id
  /** The latest task that has finished. If a continuation fails, the meeting goes back to this task. */
  held: Id
  /** The kind of discussion that the service is working on, or false if it is working on none. */
  running: false | DiscussionKind
  discussion: readonly MeetingEntry[]
  cost: number
  /** The user's opinion that is shown in the chat but has no reply yet. It is sent with the next continuation. */
  unheard: string
  /**
   * Identifies what the meeting is about, such as the chosen cast. If the user changes it, a new meeting is needed.
   */
  subject: string
}
export const noMeeting = (): MeetingRecord => ({
  task_id: '',
  held: '',
  running: false,
  discussion: [],
  cost: 0,
  unheard: '',
  subject: '',
})

export interface MeetingOptions {
  /** Identifies the start request, so that its result can be found if the reply is lost. */
  paidRequest: Pick<PaidRequestOptions, 'kind' | 'subject'>
  calls: MeetingCalls
  taskOptions?: TaskOptions
  /**
   * Pass a stored record if the meeting can be continued later with `resume`. By default its state is lost when the
   * component is unmounted.
   */
  record?: MeetingRecord
  isWanted: StillWanted
  /** The text in the user's opinion field. */
  opinion: Ref<string>
  waitingMessages: () => WaitingMessage[]
  onResult?: (result: MeetingResult) => void
  /**
   * Called if a discussion has ended without a result. `message` is empty if the service ended it because of the time
   * limit.
   */
  onFailed: (message: string) => void
}

/** Why the service has not started a discussion. Without a `code` there was no reply. */
export interface Refusal {
  code?: number
  message: string
}

/** The service sends Chinese time without a time zone. A text that is not a date counts as now. */
const parseChinaTime = (text: unknown) =>
  Date.parse(`${String(text).trim().replace(' ', 'T')}+08:00`) || Date.now()

/**
 * A meeting in which AI characters discuss a story or chapter that is going to be written.
 *
 * The service works on a discussion for some minutes. Then the messages are typed out one after the other, and the
 * user can add an opinion and let the characters continue.
 */
export function useMeeting(options: MeetingOptions) {
  const { calls, taskOptions, isWanted, opinion, waitingMessages, onResult, onFailed } = options
  const record = options.record ?? shallowReactive(noMeeting())
  const replay = useReplay(toRef(record, 'discussion'))
  const waiting = useWaitingMessages(15)
  const task = useMeetingTask(calls, endTask, taskOptions)
  const latest = useLatestTask({ ...options.paidRequest, isWanted }, calls.findLatest)
  if (!options.record) onScopeDispose(() => (opinion.value ||= record.unheard))
  /**
   * The opinion that the user has sent with the discussion that `restore` has found. It returns to the input field,
   * and is removed from there when the characters have replied.
   */
  let restoredOpinion = ''
  /**
   * The kind of the last start request. If its reply was lost, the discussion that `restore` finds is of this kind.
   */
  let lastKind: DiscussionKind = 'opening'

  function stopWaiting() {
    record.running = false
    waiting.stop()
  }

  function endTask({ result, error }: TaskEnd) {
    stopWaiting()
    if (!result) {
      record.task_id = record.held ||= record.task_id
      return onFailed(error)
    }
    record.held = record.task_id
    record.unheard = ''
    calls.markRead({ task_id: record.task_id }).catch(() => {})
    const newEntries = parseEntries(result.discussion)
    const shownEntries = replay.entries.value
    const before = shownEntries.length
      ? shownEntries
      : earlierEntries(newEntries, parseEntries(result.full_discussion))
    record.cost += numberOrZero(result.actual_cost)
    if (opinion.value === restoredOpinion) opinion.value = ''
    onResult?.(result)
    void replay.replay([...before, ...newEntries], before.length)
  }

  /**
   * Empties the chat for a new meeting. An opinion without a reply returns to the input field, because the new
   * meeting starts without it.
   */
  function clearDiscussion() {
    opinion.value ||= record.unheard
    record.held = record.unheard = ''
    replay.showAll([])
  }

  /**
   * Starts or continues a discussion. If the service refuses, resolves with the reason, and the last discussion stays
   * as it was.
   */
  async function begin(kind: DiscussionKind, subject = ''): Promise<Refusal | undefined> {
    if (record.running) return undefined
    replay.finish()
    record.running = lastKind = kind
    waiting.start(waitingMessages())
    const { task_id: parent_task_id, unheard: user_opinion } = record
    const continuation = kind === 'continuation' ? { parent_task_id, user_opinion } : {}
    const reply = await latest.begin((paidRequest) => calls.start(continuation, paidRequest), record.task_id)
    const { task_id } = replyData(reply)
    if (!hasSuccessCode(reply) || !task_id) {
      if (!isWanted()) return undefined
      stopWaiting()
      const message = hasSuccessCode(reply) ? '' : replyText(reply, '')
      return { code: Number(reply?.code) || undefined, message }
    }
    // Stored even if the page was closed meanwhile: `resume` needs the id when the user returns.
    Object.assign(record, { task_id, subject })
    // For chapters, a continuation may have the same task id as the discussion before it. `held` is cleared then: if
    // it were equal to `task_id`, `resume` would assume that the start request got no reply.
    if (isSameId(task_id, record.held)) record.held = ''
    if (kind === 'opening') clearDiscussion()
    if (isWanted()) void task.watch(task_id)
    return undefined
  }

  /** After the page was closed and opened again, waits for the discussion that is still running. */
  function resume() {
    if (!record.running) return
    // If the two ids are equal, the start request never got a reply, so there is no task to wait for.
    if (record.task_id === record.held) return stopWaiting()
    waiting.start(waitingMessages())
    void task.watch(record.task_id)
  }

  /**
   * Shows the user's opinion in the chat, where it stays even if the next discussion fails. Empties the input field,
   * unless the user has changed the text meanwhile.
   */
  function addOpinion(text: string) {
    if (opinion.value.trim() === text) opinion.value = ''
    if (!text) return
    replay.showAll([...replay.entries.value, opinionEntry(text)])
    // If the user has declined the price after the last opinion, the characters have not read it. It is sent together
    // with the new one, unless both are too long together.
    const both = [record.unheard, text].filter(Boolean).join('\n')
    record.unheard = both.length > maxOpinionLength ? text : both
  }

  /** Resolves with undefined if the task does not exist or has failed. */
  async function findTask(task_id: Id): Promise<LatestMeeting | undefined> {
    const found = await dataIfFound(calls.query({ task_id }))
    if (!found) return undefined
    const end = task.endOf(found)
    return !end || end.result ? { ...found, task_id } : undefined
  }

  /**
   * Shows a discussion again: the one that is passed, the one with the given id, or else the user's latest. If it is
   * still running, waits for its end.
   *
   * Resolves with undefined if there is no such discussion. Rejects if the service cannot be reached.
   */
  async function restore(
    taskOrId?: LatestMeeting | Id,
  ): Promise<(LatestMeeting & { hasFailed: boolean }) | undefined> {
    const found =
      typeof taskOrId === 'object' ? taskOrId : await (taskOrId ? findTask(taskOrId) : latest.find())
    if (!found || !isWanted()) return undefined
    const ended = task.endOf(found)
    const hasFailed = Boolean(ended && !ended.result)
    if (!hasFailed) {
      if (lastKind === 'opening') clearDiscussion()
      record.task_id = found.task_id
    }
    restoredOpinion = String(recordOrEmpty(found.payload).user_opinion ?? '')
    // An opinion in the chat that has no reply yet is sent with the next continuation. Only if there is none, the
    // restored opinion returns to the input field.
    if (!record.unheard) opinion.value ||= restoredOpinion
    if (ended?.result) endTask(ended)
    else if (!ended) {
      record.running = lastKind
      void task.watch(found.task_id, parseChinaTime(found.created_at))
    }
    return { ...found, hasFailed }
  }

  // Keeps the refs from being unwrapped when the meeting becomes part of a reactive object.
  return markRaw({
    taskId: computed(() => record.task_id),
    running: computed(() => record.running),
    cost: computed(() => record.cost),
    discussion: replay.entries,
    replay,
    waitingMessage: waiting.line,
    /** Whether a character has said something. Without that, AI cannot write the characters' quest (任务目标). */
    hasOpinions: computed(() => !replay.entries.value.every(isFromUser)),
    /** Whether the user can take the next step: no discussion is running or being typed out. */
    isReady: computed(() => !record.running && !replay.replaying.value),
    confirmRetry: latest.confirmRetry,
    begin,
    addOpinion,
    resume,
    restore,
  })
}

export type Meeting = ReturnType<typeof useMeeting>
