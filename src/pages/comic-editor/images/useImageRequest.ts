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

export interface EditorForImages {
  projectId: Ref<Id | undefined>
  pages: Pages
  shotChanges: ShotChanges
  queue: Queue
  billing: Billing
}

export interface ImageRequest {
  action: 'generate_shot_image' | 'edit_shot_image'
  shot: ComicShot
  fields: object
  /** Set to 3 if only a part of an existing picture is redrawn (局部编辑). Missing if the whole picture is drawn. */
  task_type?: number
}
export interface ImageReply {
  /**
   * If the picture still has to be drawn: `"queued"` if it waits in the queue, or `"pending"` if it is drawn outside of
   * the queue.
   */
  status?: string
  render_id?: Id
  need_prev_shot?: boolean | number
  message?: string
}
export const isImageUnfinished = ({ status }: ImageReply) => status === 'queued' || status === 'pending'

const pictureOf = ({ generated_image_url, shot_image_url }: ComicShot) =>
  generated_image_url || shot_image_url || ''

/** Sends paid requests for the pictures of the comic. Each picture can have only one such request at a time. */
export function useImageRequest({ projectId, pages, shotChanges, queue, billing }: EditorForImages) {
  /**
   * Finds out whether the service has accepted a request whose reply was lost. If so, the picture is in the queue
   * (the list of pictures that are being drawn), or it is finished already. Throws `failure` if neither is true.
   */
  async function findPendingResult(shot: ComicShot, page_id: Id, failure: any): Promise<ImageReply> {
    if (!isOutcomeUnknown(failure)) throw failure
    await queue.reload()
    if (queue.isShotQueued(shot.id)) return { status: 'queued' }
    const reply = await callComicAction('list_shots', { project_id: projectId.value, page_id })
    const currentShot = listOrEmpty<ComicShot>(reply?.shots).find(({ id }) => `${id}` === `${shot.id}`)
    if (!currentShot || pictureOf(currentShot) === pictureOf(shot)) throw failure
    return { status: 'completed' }
  }

  /**
   * Saves the scene (the place that the picture shows) if the user has just chosen it, and then requests the picture.
   * Resolves with undefined if the scene could not be saved. The user has then seen the reason.
   */
  async function send({ action, shot, fields, task_type }: ImageRequest): Promise<ImageReply | undefined> {
    const { id: page_id, page_no } = pages.currentPage.value!
    if (!(await shotChanges.saveScene(shot))) return undefined
    const { id: shot_id, shot_no, shot_type, camera_angle } = shot
    const body = { project_id: projectId.value, page_id, shot_id, ...fields }
    const findResult = async (failure: unknown) => {
      const found = await findPendingResult(shot, page_id, failure)
      billing.discardUsedPayment(action, body)
      return found
    }
    const reply: ImageReply = (await billing.callBilledComicAction(action, body).catch(findResult)) ?? {}
    if (reply.render_id && isImageUnfinished(reply)) {
      const shotInfo = { page_id, page_no, shot_id, shot_no, shot_type, camera_angle }
      const { render_id } = reply
      queue.add({ render_id, task_type, ...shotInfo, status: reply.status, status_label: '排队中' })
    }
    return reply
  }

  /**
   * Resolves when the picture is in the queue or finished. Resolves with undefined if the picture was already
   * requested, or if its scene could not be saved.
   */
  return async function requestImage(request: ImageRequest): Promise<ImageReply | undefined> {
    const key = `${request.shot.id}`
    if (queue.requestedShotIds.has(key)) return undefined
    queue.requestedShotIds.add(key)
    const unlockShot = () => void queue.requestedShotIds.delete(key)
    try {
      const reply = await send(request)
      if (!reply || reply.need_prev_shot) unlockShot()
      else {
        // The service may finish the picture before the queue is loaded. The loaded queue then does not contain the
        // picture, so reload the finished pictures as well.
        const reloaded = queue.reloadWithPictures().then(unlockShot)
        if (!isImageUnfinished(reply)) await reloaded
      }
      return reply
    } catch (failure) {
      unlockShot()
      // The service may have refused because this picture is already being drawn after an earlier request. To show
      // that, reload the queue, which lists the pictures that are being drawn.
      if (!isCancelled(failure)) void queue.reloadWithPictures()
      return pages.rethrowAndReloadIfGone(failure as ComicFailure)
    }
  }
}
