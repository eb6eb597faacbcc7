import { computed, markRaw, onScopeDispose, readonly, ref, type Ref } from 'vue'
import { cancelledText } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import type { ApiReply, Id } from '@/api/records/reply'
import { recordIn } from '@/api/replies'
import { entriesBefore, entriesIn, opinionEntry } from './entries'
import {
  dataOf,
  endOf,
  isAnswer,
  isRunning,
  useMeetingTask,
  type TaskCall,
  type TaskCalls,
  type TaskEnd,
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
  isWanted: StillWanted
  /** What the user is about to say. */
  opinion: Ref<string>
  waitingLines: () => WaitingLine[]
  /** The service has begun: what was made of the discussion so far is out of date. */
  onBegun?: () => void
  onResult?: (result: Record<string, any>) => void
  onFailed: (message: string) => void
}

/** What the service has said instead of beginning; without a code no answer came. */
export interface Refusal {
  code?: number
  message: string
}

/** A new one, or more of the one that was held. */
export type Discussion = 'opening' | 'continuation'

export interface LatestTask {
  task_id: Id
  status: number | string
  created_at?: string
  /** What it was begun with. */
  payload?: unknown
  result?: unknown
}

/** The service writes the time in China; one that cannot be read counts as now. */
const timeOf = (text = '') => Date.parse(`${text.trim().replace(' ', 'T')}+08:00`) || Date.now()

/**
 * Characters discuss a text that is to be written. The service takes minutes for it; then the discussion types itself
 * out, and the user may have a say and let them go on.
 */
export function useMeeting(host: MeetingHost) {
  const { calls, isWanted, opinion, waitingLines, onBegun, onResult, onFailed } = host
  const taskId = ref<Id>('')
  /** What the service works at. */
  const running = ref<false | Discussion>(false)
  const cost = ref(0)
  const replay = useReplay()
  const waiting = useWaitingLines(15)
  const task = useMeetingTask(calls, end)
  /** An opinion that stands in the discussion, while the service does not know it yet. */
  let unheard = ''
  onScopeDispose(() => (opinion.value ||= unheard))
  /** Stands in the field until it is clear that it was answered. */
  let unanswered = ''
  /** The last task that the service has told of; undefined while that is unknown. */
  let latest: Id | undefined
  let isStartLost = false

  function rest() {
    running.value = false
    waiting.stop()
  }

  function end({ result, error }: TaskEnd) {
    rest()
    if (!result) return void (error && onFailed(error))
    calls.markRead({ task_id: taskId.value }).catch(() => {})
    const fresh = entriesIn(result.discussion)
    const known = replay.entries.value
    const before = known.length ? known : entriesBefore(fresh, entriesIn(result.full_discussion))
    cost.value += Number(result.actual_cost) || 0
    if (opinion.value === unanswered) opinion.value = ''
    onResult?.(result)
    void replay.replay([...before, ...fresh], before.length)
  }

  async function askLatest(): Promise<LatestTask | undefined> {
    const reply = await calls.findLatest?.().catch(() => null)
    if (!isAnswer(reply)) return undefined
    const { task } = dataOf(reply)
    return task?.task_id ? task : { task_id: '', status: '' }
  }

  /** A discussion that was paid for is held, even when the answer was lost on its way. */
  async function findLost(): Promise<ApiReply | undefined> {
    const found = await askLatest()
    if (!found) return undefined
    isStartLost = false
    const isNew = found.task_id && latest !== undefined && String(found.task_id) !== String(latest)
    return isNew ? { code: 200, data: found } : undefined
  }

  async function ask(...request: Parameters<MeetingCalls['start']>): Promise<ApiReply> {
    const found = isStartLost && (await findLost())
    if (found) return found
    return calls.start(...request).catch(async (failure) => {
      isStartLost = !failure?.response && failure?.message !== cancelledText
      return (isStartLost && (await findLost())) || failure
    })
  }

  /** Resolves with why the service has not begun; everything is as it was then. */
  async function begin(kind: Discussion): Promise<Refusal | undefined> {
    if (running.value) return undefined
    replay.finish()
    running.value = kind
    waiting.start(waitingLines())
    const more = kind === 'continuation' ? { parent_task_id: taskId.value, user_opinion: unheard } : {}
    const reply = await ask(more, isWanted)
    if (!isWanted()) return undefined
    const { task_id } = dataOf(reply)
    if (!isAnswer(reply) || !task_id) {
      rest()
      const code = Number(reply?.code) || undefined
      return { code, message: String(reply?.msg || reply?.message || '') }
    }
    taskId.value = latest = task_id
    unheard = ''
    if (kind === 'opening') replay.show([])
    onBegun?.()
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

  /** Takes up the user's last discussion, and resolves with it when there is one. */
  async function restore(): Promise<LatestTask | undefined> {
    const found = await askLatest()
    if (!found || !isWanted()) return undefined
    latest = found.task_id
    if (!found.task_id) return undefined
    taskId.value = found.task_id
    unanswered = String(recordIn(found.payload).user_opinion ?? '')
    opinion.value ||= unanswered
    if (isRunning(found)) {
      running.value = 'opening'
      void task.watch(found.task_id, timeOf(found.created_at))
    } else if (Number(found.status) === 2) end(endOf(found))
    return found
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
