import { computed, markRaw, onScopeDispose, shallowReactive, toRef, type Ref } from 'vue'
import type { RequestTracker, IsWanted } from '@/api/quote'
import type { LatestMeeting, MeetingResult } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import type { MeetingEntry } from '@/api/records/world-story'
import { hasSuccessCode, replyData, isSameId, numberOrZero, recordOrEmpty, replyText } from '@/api/replies'
import type { PaidRequestOptions } from '@/composables/create-paid-request'
import { earlierEntries, parseEntries, isFromUser, opinionEntry } from './entries'
import { useTaskStarter, type MeetingStartReply } from './useTaskStarter'
import {
  dataIfFound,
  useTaskWatcher,
  type TaskCall,
  type TaskCalls,
  type TaskEnd,
  type TaskOptions,
} from './useTaskWatcher'
import { useTypingAnimation } from './useTypingAnimation'
import { useWaitingMessages, type WaitingLine } from './useWaitingMessages'

/** The maximum length of the opinion that a user adds to a discussion. The service refuses longer texts. */
export const maxOpinionLength = 200

export interface MeetingCalls extends TaskCalls {
  /** Starts a discussion. With a `parent_task_id`, the characters continue the earlier discussion with this id. */
  startMeetingTask: (
    continuationFields: { parent_task_id?: Id; user_opinion?: string },
    paidRequest: RequestTracker,
  ) => Promise<MeetingStartReply>
  markRead: TaskCall
  /** Loads the latest discussion that the user has started. Leave this out if the service has no such call. */
  findLatest?: () => Promise<ApiReply<{ task?: LatestMeeting | null }>>
}

export type DiscussionKind = 'opening' | 'continuation'

/**
 * The state of a meeting, in which AI characters discuss the user's next story or chapter. The wizard for new
 * chapters stores it on the device, so that it can show the discussion again after a restart of the app.
 */
export interface MeetingRecord {
  /** The id of the latest discussion, which may still be running. The service calls a discussion a task. */
  task_id: Id
  /** The id of the latest discussion that has finished. If the next one fails, `task_id` is set back to this id. */
  held: Id
  /** The kind of discussion that the service is working on, or false if it is working on none. */
  running: false | DiscussionKind
  discussion: readonly MeetingEntry[]
  cost: number
  /**
   * The user's last opinion, if the characters have not replied to it yet. It is sent each time the discussion is
   * continued, until one of these requests has a result.
   */
  unheard: string
  /**
   * Identifies the choices on which the discussion is based, such as the characters who take part. If the user
   * changes them, a new discussion is needed. Set by the wizard for new chapters.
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
  /** Identifies the request that starts a discussion, so that its result can be found if the reply is lost. */
  paidRequestOptions: Pick<PaidRequestOptions, 'kind' | 'subject'>
  calls: MeetingCalls
  taskOptions?: TaskOptions
  /**
   * The state of the characters' discussion. By default it is lost when the component is unmounted. Pass a record of
   * your own to keep it, so that `waitIfRunning` can later wait for a discussion that is still running.
   */
  record?: MeetingRecord
  isWanted: IsWanted
  opinion: Ref<string>
  waitingMessages: () => WaitingLine[]
  onResult?: (result: MeetingResult, kind: DiscussionKind) => void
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
  const typingAnimation = useTypingAnimation(toRef(record, 'discussion'))
  const waiting = useWaitingMessages(15)
  const taskWatcher = useTaskWatcher(calls, handleTaskEnd, taskOptions)
  const taskStarter = useTaskStarter({ ...options.paidRequestOptions, isWanted }, calls.findLatest)
  if (!options.record) onScopeDispose(() => (opinion.value ||= record.unheard))
  /**
   * The opinion that the user sent with the discussion that `loadDiscussion` has loaded. If this discussion is still
   * running, the opinion stays in the input field until the characters have replied, so that the user can send it
   * again if the discussion fails. Empty again once another discussion starts, which may not contain this opinion.
   */
  let restoredOpinion = ''
  /**
   * Whether the latest request was for a new discussion or for a continuation. The messages of a new discussion
   * replace those in the chat, but only when they have arrived. The messages of a continuation are added to the chat.
   */
  let lastKind: DiscussionKind = 'opening'
  /**
   * Whether a character has said something. Only then can AI write the quest (what the new story or chapter is
   * about).
   */
  const hasCharacterMessages = computed(() => !typingAnimation.meetingEntries.value.every(isFromUser))

  function stopWaiting() {
    record.running = false
    waiting.stop()
  }

  function handleTaskEnd({ result, error }: TaskEnd) {
    stopWaiting()
    if (result) return applyMeetingResult(result)
    // Return to the last discussion, unless no character has spoken in it either.
    if (lastKind === 'opening' && !hasCharacterMessages.value) record.held = ''
    record.task_id = record.held ||= record.task_id
    onFailed(error)
  }

  function applyMeetingResult(result: MeetingResult) {
    if (lastKind === 'opening') clearDiscussion()
    record.held = record.task_id
    record.unheard = ''
    calls.markRead({ task_id: record.task_id }).catch(() => {})
    const newEntries = parseEntries(result.discussion)
    const shownEntries = typingAnimation.meetingEntries.value
    const earlierMessages = shownEntries.length
      ? shownEntries
      : earlierEntries(newEntries, parseEntries(result.full_discussion))
    record.cost += numberOrZero(result.actual_cost)
    if (opinion.value === restoredOpinion) opinion.value = ''
    onResult?.(result, lastKind)
    void typingAnimation.replayDiscussion([...earlierMessages, ...newEntries], earlierMessages.length)
  }

  /**
   * Empties the chat for a new discussion. If the characters have not replied to the user's last opinion, this
   * opinion is written into the input field again (unless the user has typed another one), so that the user can send
   * it once more.
   */
  function clearDiscussion() {
    opinion.value ||= record.unheard
    typingAnimation.showAll([])
  }

  /**
   * Starts or continues a discussion. If the service refuses, resolves with the reason. The last discussion stays as
   * it was until the new one has arrived, since the new one may fail.
   */
  async function begin(kind: DiscussionKind): Promise<Refusal | undefined> {
    if (record.running) return undefined
    restoredOpinion = ''
    typingAnimation.finish()
    record.running = lastKind = kind
    waiting.start(waitingMessages())
    const { task_id: parent_task_id, unheard: user_opinion } = record
    const continuationFields = kind === 'continuation' ? { parent_task_id, user_opinion } : {}
    const reply = await taskStarter.startMeeting(
      (paidRequest) => calls.startMeetingTask(continuationFields, paidRequest),
      record.task_id,
    )
    const { task_id } = replyData(reply)
    if (!hasSuccessCode(reply) || !task_id) {
      if (!isWanted()) return undefined
      stopWaiting()
      const message = hasSuccessCode(reply) ? '' : replyText(reply, '')
      return { code: Number(reply?.code) || undefined, message }
    }
    // The user may have closed the page meanwhile. When they return, `waitIfRunning` needs the id to find the
    // discussion.
    record.task_id = task_id
    // The service may use the id of the last finished discussion (`held`) again for its continuation. `waitIfRunning`
    // would then think that the continuation has finished, too. So clear `held`.
    if (isSameId(task_id, record.held)) record.held = ''
    if (isWanted()) void taskWatcher.pollMeetingTask(task_id)
    return undefined
  }

  /** After the page was closed and opened again, waits for the discussion that is still running. */
  function waitIfRunning() {
    if (!record.running) return
    // `task_id` only changes when the service has started a new discussion. If it is still the id of the last
    // finished discussion (`held`), no new one has started, and there is nothing to wait for.
    if (record.task_id === record.held) return stopWaiting()
    lastKind = record.running
    waiting.start(waitingMessages())
    void taskWatcher.pollMeetingTask(record.task_id)
  }

  /**
   * Shows the user's opinion in the chat, where it stays even if the next discussion fails. Empties the input field,
   * unless the user has changed the text meanwhile.
   */
  function addOpinion(text: string) {
    if (opinion.value.trim() === text) opinion.value = ''
    if (!text) return
    typingAnimation.showAll([...typingAnimation.meetingEntries.value, opinionEntry(text)])
    // `unheard` is the user's previous opinion, if the characters have not replied to it. Both opinions are sent
    // together, unless they are too long.
    const bothOpinions = [record.unheard, text].filter(Boolean).join('\n')
    record.unheard = bothOpinions.length > maxOpinionLength ? text : bothOpinions
  }

  /** Resolves with undefined if the discussion does not exist or has failed. */
  async function findTask(task_id: Id): Promise<LatestMeeting | undefined> {
    const found = await dataIfFound(calls.loadTask({ task_id }))
    if (!found) return undefined
    const end = taskWatcher.endOf(found)
    return !end || end.result ? { ...found, task_id } : undefined
  }

  /**
   * Shows an earlier discussion of the AI characters: the given one, the one with the given id, or else the latest.
   * If it is still running, waits for its end.
   *
   * Resolves with undefined if there is no such discussion. Rejects if the service cannot be reached.
   */
  async function loadDiscussion(
    taskOrId?: LatestMeeting | Id,
  ): Promise<(LatestMeeting & { hasFailed: boolean }) | undefined> {
    const foundTask =
      typeof taskOrId === 'object'
        ? taskOrId
        : await (taskOrId ? findTask(taskOrId) : taskStarter.findPendingOrLatest())
    if (!foundTask || !isWanted()) return undefined
    const taskEnd = taskWatcher.endOf(foundTask)
    const hasFailed = Boolean(taskEnd && !taskEnd.result)
    if (!hasFailed) record.task_id = foundTask.task_id
    restoredOpinion = String(recordOrEmpty(foundTask.payload).user_opinion ?? '')
    // If this discussion fails, the user may want to send their opinion again, so write it into the input field. This
    // is not necessary if there is an opinion in `record.unheard`, which is sent again automatically.
    if (!record.unheard) opinion.value ||= restoredOpinion
    if (taskEnd?.result) handleTaskEnd(taskEnd)
    else if (!taskEnd) {
      record.running = lastKind
      void taskWatcher.pollMeetingTask(foundTask.task_id, parseChinaTime(foundTask.created_at))
    }
    return { ...foundTask, hasFailed }
  }

  // Keeps the refs from being unwrapped when the meeting becomes part of a reactive object.
  return markRaw({
    taskId: computed(() => record.task_id),
    runningKind: computed(() => record.running),
    cost: computed(() => record.cost),
    /** The user's last opinion, if the characters have not replied to it. */
    unheardOpinion: computed(() => record.unheard),
    discussion: typingAnimation.meetingEntries,
    typingAnimation,
    waitingMessage: waiting.currentMessage,
    hasCharacterMessages,
    /**
     * Whether the user can take the next step: AI has finished the discussion, and the chat shows all of its
     * messages.
     */
    isReady: computed(() => !record.running && !typingAnimation.replaying.value),
    resumeOrConfirmRetry: taskStarter.resumeOrConfirmRetry,
    begin,
    addOpinion,
    waitIfRunning,
    loadDiscussion,
  })
}

export type Meeting = ReturnType<typeof useMeeting>
