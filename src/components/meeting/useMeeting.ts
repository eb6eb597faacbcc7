import { computed, markRaw, onScopeDispose, shallowReactive, toRef, type Ref } from 'vue'
import type { TrackedRequest, StillWanted } from '@/api/quote'
import type { LatestMeeting, MeetingResult } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import type { MeetingEntry } from '@/api/records/world-story'
import { hasSuccessCode, replyData, isSameId, numberOrZero, recordOrEmpty, replyText } from '@/api/replies'
import type { PaidRequestOptions } from '@/composables/create-paid-request'
import { entriesBefore, entriesIn, isOwn, opinionEntry } from './entries'
import { useLatestTask, type MeetingStartReply } from './useLatestTask'
import {
  askAbout,
  useMeetingTask,
  type TaskCall,
  type TaskCalls,
  type TaskEnd,
  type TaskOptions,
} from './useMeetingTask'
import { useReplay } from './useReplay'
import { useWaitingMessages, type WaitingMessage } from './useWaitingMessages'

/** What the service takes as one opinion. */
export const longestOpinion = 200

export interface MeetingCalls extends TaskCalls {
  /** Begins a discussion, or goes on with the one that is named. */
  start: (
    more: { parent_task_id?: Id; user_opinion?: string },
    paidRequest: TrackedRequest,
  ) => Promise<MeetingStartReply>
  markRead: TaskCall
  /** The user's last task in this place, as `task`. */
  findLatest?: () => Promise<ApiReply<{ task?: LatestMeeting | null }>>
}

/** A new one, or more of the one that was held. */
export type DiscussionKind = 'opening' | 'continuation'

/** How far a meeting has come. */
export interface MeetingRecord {
  /** The newest task, which may still run. */
  task_id: Id
  /** The one that has brought what was said last, or the first one that has failed. */
  held: Id
  /** What the service works at. */
  running: false | DiscussionKind
  discussion: readonly MeetingEntry[]
  cost: number
  /** An opinion that stands in the discussion, until it was answered. */
  unheard: string
  /** Tells the cast or the text of one meeting from another. */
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

export interface MeetingHost {
  /** What its price is paid for. */
  paidRequest: Pick<PaidRequestOptions, 'kind' | 'subject'>
  calls: MeetingCalls
  taskOptions?: TaskOptions
  /** Kept by whoever wants to `resume` the meeting later; left out, it is over when nobody looks at it. */
  record?: MeetingRecord
  isWanted: StillWanted
  /** What the user is about to say. */
  opinion: Ref<string>
  waitingMessages: () => WaitingMessage[]
  onResult?: (result: MeetingResult) => void
  /** A discussion has brought nothing; without a message its time was over. */
  onFailed: (message: string) => void
}

/** What the service has said instead of beginning; without a code no answer came. */
export interface Refusal {
  code?: number
  message: string
}

/** The service writes the time in China; one that cannot be read counts as now. */
const timeOf = (text: unknown) => Date.parse(`${String(text).trim().replace(' ', 'T')}+08:00`) || Date.now()

/**
 * Characters discuss a text that is to be written. The service takes minutes for it; then the discussion types itself
 * out, and the user may have a say and let them go on.
 */
export function useMeeting(host: MeetingHost) {
  const { calls, taskOptions, isWanted, opinion, waitingMessages, onResult, onFailed } = host
  const record = host.record ?? shallowReactive(noMeeting())
  const replay = useReplay(toRef(record, 'discussion'))
  const waiting = useWaitingMessages(15)
  const task = useMeetingTask(calls, end, taskOptions)
  const latest = useLatestTask({ ...host.paidRequest, isWanted }, calls.findLatest)
  if (!host.record) onScopeDispose(() => (opinion.value ||= record.unheard))
  /** Stands in the field until it is clear that it was answered. */
  let unanswered = ''
  /** What was asked for last: it may be found late. */
  let asked: DiscussionKind = 'opening'

  function rest() {
    record.running = false
    waiting.stop()
  }

  function end({ result, error }: TaskEnd) {
    rest()
    if (!result) {
      record.task_id = record.held ||= record.task_id
      return onFailed(error)
    }
    record.held = record.task_id
    record.unheard = ''
    calls.markRead({ task_id: record.task_id }).catch(() => {})
    const fresh = entriesIn(result.discussion)
    const known = replay.entries.value
    const before = known.length ? known : entriesBefore(fresh, entriesIn(result.full_discussion))
    record.cost += numberOrZero(result.actual_cost)
    if (opinion.value === unanswered) opinion.value = ''
    onResult?.(result)
    void replay.replay([...before, ...fresh], before.length)
  }

  /** A new meeting stands alone. Nobody has answered the last opinion, and it begins without it. */
  function clear() {
    opinion.value ||= record.unheard
    record.held = record.unheard = ''
    replay.show([])
  }

  /** Resolves with why the service has not begun; everything is as it was then. */
  async function begin(kind: DiscussionKind, subject = ''): Promise<Refusal | undefined> {
    if (record.running) return undefined
    replay.finish()
    record.running = asked = kind
    waiting.start(waitingMessages())
    const { task_id: parent_task_id, unheard: user_opinion } = record
    const more = kind === 'continuation' ? { parent_task_id, user_opinion } : {}
    const reply = await latest.begin((paidRequest) => calls.start(more, paidRequest), record.task_id)
    const { task_id } = replyData(reply)
    if (!hasSuccessCode(reply) || !task_id) {
      if (!isWanted()) return undefined
      rest()
      const message = hasSuccessCode(reply) ? '' : replyText(reply, '')
      return { code: Number(reply?.code) || undefined, message }
    }
    // Whoever keeps the record finds it there, also when nobody waits any more.
    Object.assign(record, { task_id, subject })
    // One that goes on under its former name has been answered, too.
    if (isSameId(task_id, record.held)) record.held = ''
    if (kind === 'opening') clear()
    if (isWanted()) void task.watch(task_id)
    return undefined
  }

  /** Waits on for what an earlier meeting with this record has begun. */
  function resume() {
    if (!record.running) return
    // It was never answered.
    if (record.task_id === record.held) return rest()
    waiting.start(waitingMessages())
    void task.watch(record.task_id)
  }

  /** Stands in the discussion from now on, whatever comes of it. What its user has typed since then waits in the field. */
  function say(text: string) {
    if (opinion.value.trim() === text) opinion.value = ''
    if (!text) return
    replay.show([...replay.entries.value, opinionEntry(text)])
    // Nor has anybody heard what was said before a declined price; together they may be too long for the service.
    const both = [record.unheard, text].filter(Boolean).join('\n')
    record.unheard = both.length > longestOpinion ? text : both
  }

  /** Undefined when nothing has come of it. */
  async function findTask(task_id: Id): Promise<LatestMeeting | undefined> {
    const found = await askAbout(calls.query({ task_id }))
    if (!found) return undefined
    const end = task.endOf(found)
    return !end || end.result ? { ...found, task_id } : undefined
  }

  /**
   * Takes up the user's last discussion, one that was found, or the one with this id, also while it is still held.
   * Resolves with it when there is one, and rejects while the service cannot say.
   */
  async function restore(
    which?: LatestMeeting | Id,
  ): Promise<(LatestMeeting & { hasFailed: boolean }) | undefined> {
    const found = typeof which === 'object' ? which : await (which ? findTask(which) : latest.find())
    if (!found || !isWanted()) return undefined
    const ended = task.endOf(found)
    const hasFailed = Boolean(ended && !ended.result)
    if (!hasFailed) {
      if (asked === 'opening') clear()
      record.task_id = found.task_id
    }
    unanswered = String(recordOrEmpty(found.payload).user_opinion ?? '')
    // One that stands in the discussion is said again from there.
    if (!record.unheard) opinion.value ||= unanswered
    if (ended?.result) end(ended)
    else if (!ended) {
      record.running = asked
      void task.watch(found.task_id, timeOf(found.created_at))
    }
    return { ...found, hasFailed }
  }

  // Its refs stay refs, also where it is part of a state.
  return markRaw({
    taskId: computed(() => record.task_id),
    running: computed(() => record.running),
    cost: computed(() => record.cost),
    discussion: replay.entries,
    replay,
    waitingMessage: waiting.line,
    /** Characters have spoken. Without that there is nothing to write a quest from. */
    hasOpinions: computed(() => !replay.entries.value.every(isOwn)),
    /** Nothing is on its way. */
    isReady: computed(() => !record.running && !replay.replaying.value),
    /** Asked before anything is said of its price. */
    confirmRetry: latest.confirmRetry,
    begin,
    say,
    resume,
    restore,
  })
}

export type Meeting = ReturnType<typeof useMeeting>
