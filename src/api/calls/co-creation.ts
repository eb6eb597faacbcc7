import { get, post, noLoadingIndicator, fieldsOf } from '../call-builders'
import type { MapRequest, ImageTask } from '../records/image-task'
import type { Id } from '../records/reply'

interface CoCreateAgreement {
  title?: string
  /** The text of the agreement as HTML. */
  content?: string
  is_required?: boolean | number | string
}

/** The main colour of an image. All values are between 0 and 255. */
interface MainColour {
  r?: number
  g?: number
  b?: number
  brightness?: number
}

export const coCreationCalls = {
  submitImageTaskApi: post<{ task_id?: Id }>(
    'image_task.php',
    'submit',
    noLoadingIndicator,
  )(fieldsOf<MapRequest>()),
  checkImageTaskStatusApi: post<ImageTask>(
    'image_task.php',
    'check_status',
    noLoadingIndicator,
  )(fieldsOf<{ task_id: Id }>()),
  getCoCreateAgreement: get<CoCreateAgreement>(
    'co_create_agreement.php',
    'get_agreement',
  )(fieldsOf<{ type: 'world' | 'character' }>()),
  analyzeWallpaper: get<MainColour>('analyze_wallpaper.php')(fieldsOf<{ image_url: string }>()),
}
