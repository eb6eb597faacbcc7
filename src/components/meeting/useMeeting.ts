import { computed, markRaw, onScopeDispose, readonly, ref, type Ref } from 'vue'
import type { StillWanted } from '@/api/quote'
import type { ApiReply, Id } from '@/api/records/reply'
import { acceptedByCode, recordIn, replyText } from '@/api/replies'
import { entriesBefore, entriesIn, opinionEntry } from './entries'
import { useLatestTask, type LatestTask } from './useLatestTask'
import {
  askAbout,
  dataOf,
  useMeetingTask,
  type TaskCall,
  type TaskCalls,
  type TaskEnd,
  type TaskManner,
} from './useMeetingTask'
import { useReplay } from './useReplay'
import { useWaitingLines, type WaitingLine } from './useWaitingLines'

export interface MeetingCalls extends TaskCalls {
  /** Begins a discussion, or goes on with the one that is named. */
  start: (more: { parent_task_id?: Id; user_opinion?: string }, isWanted: StillWanted) => Promise<ApiReply>
  markRead: TaskCall
  /** The user's last task in this place, as `task`. */
  findLatest?: () => Promise<ApiReply>
}

export interface MeetingHost {
  calls: MeetingCalls
  manner?: TaskManner
  isWanted: StillWanted
  /** What the user is about to say. */
  opinion: Ref<string>
  waitingLines: () => WaitingLine[]
  onResult?: (result: Record<string, any>) => void
  /** A discussion has brought nothing; without a message its time was over. */
  onFailed: (message: string) => void
}

/** What the service has said instead of beginning; without a code no answer came. */
export interface Refusal {
  code?: number
  message: string
}

/** A new one, or more of the one that was held. */
export type Discussion = 'opening' | 'continuation'

/** The service writes the time in China; one that cannot be read counts as now. */
const timeOf = (text: unknown) => Date.parse(`${String(text).trim().replace(' ', 'T')}+08:00`) || Date.now()

/**
 * Characters discuss a text that is to be written. The service takes minutes for it; then the discussion types itself
 * out, and the user may have a say and let them go on.
 */
export function useMeeting(host: MeetingHost) {
  const { calls, manner, isWanted, opinion, waitingLines, onResult, onFailed } = host
  const taskId = ref<Id>('')
  /** The one that has brought what was said last. */
  let held: Id = ''
  /** What the service works at. */
  const running = ref<false | Discussion>(false)
  const cost = ref(0)
  const replay = useReplay()
  const waiting = useWaitingLines(15)
  const task = useMeetingTask(calls, end, manner)
  const latest = useLatestTask(calls.findLatest)
  /** An opinion that stands in the discussion, until it was answered. */
  let unheard = ''
  onScopeDispose(() => (opinion.value ||= unheard))
  /** Stands in the field until it is clear that it was answered. */
  let unanswered = ''

  function rest() {
    running.value = false
    waiting.stop()
  }

  function end({ result, error }: TaskEnd) {
    rest()
    if (!result) {
      taskId.value = held || taskId.value
      return onFailed(error)
    }
    held = taskId.value
    unheard = ''
    calls.markRead({ task_id: taskId.value }).catch(() => {})
    const fresh = entriesIn(result.discussion)
    const known = replay.entries.value
    const before = known.length ? known : entriesBefore(fresh, entriesIn(result.full_discussion))
    cost.value += Number(result.actual_cost) || 0
    if (opinion.value === unanswered) opinion.value = ''
    onResult?.(result)
    void replay.replay([...before, ...fresh], before.length)
  }

  /**
   * Resolves with why the service has not begun; everything is as it was then. `subject` tells one cast or text from
   * another.
   */
  async function begin(kind: Discussion, subject = ''): Promise<Refusal | undefined> {
    if (running.value) return undefined
    replay.finish()
    running.value = kind
    waiting.start(waitingLines())
    const more = kind === 'continuation' ? { parent_task_id: taskId.value, user_opinion: unheard } : {}
    const reply = await latest.begin(subject, () => calls.start(more, isWanted))
    if (!isWanted()) return undefined
    const { task_id } = dataOf(reply)
    if (!acceptedByCode(reply) || !task_id) {
      rest()
      const message = acceptedByCode(reply) ? '' : replyText(reply, '')
      return { code: Number(reply?.code) || undefined, message }
    }
    taskId.value = task_id
    if (kind === 'opening') {
      held = unheard = ''
      replay.show([])
    }
    void task.watch(task_id)
    return undefined
  }

  /** What the user has written stands in the discussion from now on, whatever comes of it. */
  function say() {
    const text = opinion.value.trim()
    opinion.value = ''
    if (!text) return
    replay.show([...replay.entries.value, opinionEntry(text)])
    unheard = text
  }

  /** Undefined when nothing has come of it. */
  async function findTask(task_id: Id): Promise<LatestTask | undefined> {
    const found = await askAbout(calls.query({ task_id }))
    if (!found) return undefined
    const end = task.endOf(found)
    return !end || end.result ? { ...found, status: found.status, task_id } : undefined
  }

  /**
   * Takes up the user's last discussion, or the one with this id, also while it is still held. Resolves with it when
   * there is one, and rejects while the service cannot say.
   */
  async function restore(id?: Id): Promise<(LatestTask & { hasFailed: boolean }) | undefined> {
    const found = await (id ? findTask(id) : latest.find())
    if (!found || !isWanted()) return undefined
    taskId.value = found.task_id
    unanswered = String(recordIn(found.payload).user_opinion ?? '')
    opinion.value ||= unanswered
    const ended = task.endOf(found)
    if (ended?.result) end(ended)
    else if (!ended) {
      running.value = 'opening'
      void task.watch(found.task_id, timeOf(found.created_at))
    }
    return { ...found, hasFailed: Boolean(ended && !ended.result) }
  }

  // Its refs stay refs, also where it is part of a state.
  return markRaw({
    taskId: readonly(taskId),
    running: readonly(running),
    cost: readonly(cost),
    discussion: replay.entries,
    replay,
    waitingLine: waiting.line,
    /** A discussion has been held, and nothing is on its way. */
    isReady: computed(() => !running.value && !replay.replaying.value),
    begin,
    say,
    restore,
  })
}

export type Meeting = ReturnType<typeof useMeeting>
