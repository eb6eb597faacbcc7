import type { Ref } from 'vue'
import { isOutcomeUnknown } from '@/api/outcomes'
import type { ComicShot } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { listOrEmpty } from '@/api/replies'
import { callComicAction, type ComicFailure } from '../calls/comic-action'
import type { Billing } from '../calls/useBilling'
import { isCancelled } from '../calls/usePriceQuestions'
import type { Pages } from '../page-list/usePages'
import type { Queue } from '../queue/useQueue'
import type { ShotChanges } from '../shots/useShotChanges'

export interface OrdersEditor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shotChanges: ShotChanges
  queue: Queue
  billing: Billing
}

export interface PictureOrder {
  action: 'generate_shot_image' | 'edit_shot_image'
  shot: ComicShot
  fields: object
  /** As in the queue. */
  task_type?: number
}
export interface OrderReply {
  /** "queued" and "pending" while it waits to be drawn. */
  status?: string
  render_id?: Id
  need_prev_shot?: boolean | number
  message?: string
}
export const isWaiting = ({ status }: OrderReply) => status === 'queued' || status === 'pending'

const pictureOf = ({ generated_image_url, shot_image_url }: ComicShot) =>
  generated_image_url || shot_image_url || ''

/** Pictures are paid for: each is ordered once, and one order at a time for a shot. */
export function useOrders({ projectId, pages, shotChanges, queue, billing }: OrdersEditor) {
  /** Nobody has said whether it was taken: the queue knows, or the shot has another picture. */
  async function findPendingResult(shot: ComicShot, page_id: Id, failure: any): Promise<OrderReply> {
    if (!isOutcomeUnknown(failure)) throw failure
    await queue.reload()
    if (queue.isQueued(shot.id)) return { status: 'queued' }
    const reply = await callComicAction('list_shots', { project_id: projectId.value, page_id })
    const now = listOrEmpty<ComicShot>(reply?.shots).find(({ id }) => `${id}` === `${shot.id}`)
    if (!now || pictureOf(now) === pictureOf(shot)) throw failure
    return { status: 'completed' }
  }

  /** Undefined when nothing was sent, and its author knows why. */
  async function send({ action, shot, fields, task_type }: PictureOrder): Promise<OrderReply | undefined> {
    const { id: page_id, page_no } = pages.currentPage.value!
    if (!(await shotChanges.saveScene(shot))) return undefined
    const { id: shot_id, shot_no, shot_type, camera_angle } = shot
    const body = { project_id: projectId.value, page_id, shot_id, ...fields }
    const find = async (failure: unknown) => {
      const found = await findPendingResult(shot, page_id, failure)
      billing.clearPayment(action, body)
      return found
    }
    const reply: OrderReply = (await billing.callBilledComicAction(action, body).catch(find)) ?? {}
    if (reply.render_id && isWaiting(reply)) {
      const place = { page_id, page_no, shot_id, shot_no, shot_type, camera_angle }
      const { render_id } = reply
      queue.add({ render_id, task_type, ...place, status: 'pending', status_label: '排队中' })
    }
    return reply
  }

  /** Resolves once the picture waits, or is there. */
  return async function order(picture: PictureOrder): Promise<OrderReply | undefined> {
    const key = `${picture.shot.id}`
    if (queue.requestedShots.has(key)) return undefined
    queue.requestedShots.add(key)
    const free = () => void queue.requestedShots.delete(key)
    try {
      const reply = await send(picture)
      if (!reply || reply.need_prev_shot) free()
      else {
        // It may be drawn before the queue can be asked: then only the shot tells of it.
        const listed = queue.reloadWithImages().then(free)
        if (!isWaiting(reply)) await listed
      }
      return reply
    } catch (failure) {
      free()
      // It may stand in the way of one from before the editor opened.
      if (!isCancelled(failure)) void queue.reloadWithImages()
      return pages.rethrowAndReloadIfGone(failure as ComicFailure)
    }
  }
}
