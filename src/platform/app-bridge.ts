import type { HttpReply, HttpRequest } from './http'
import type { LocalFile } from './local-file'
import type { PickedPictures, ChoosePicturesOptions } from './pictures'

/**
 * A request that is handed to another window. That window would not recognise FormData (`instanceof` fails), so
 * `form` lists the fields of a form instead.
 */
export interface BridgeRequest extends HttpRequest {
  form?: [name: string, value: FormDataEntryValue][]
}

/**
 * What the app does for its own pages in an iframe, such as the writing community. Phone plugins do not work inside
 * an iframe.
 */
export interface AppBridge {
  request(options: BridgeRequest): Promise<HttpReply>
  choosePictures(choice?: ChoosePicturesOptions): Promise<PickedPictures>
  copyText(text: string): Promise<void>
  /**
   * Keeps the photos of an unsent post until the app is closed. The page in the iframe loses its memory when the user
   * leaves it. Returns the kept list. `findKeptPhotos` returns the same list until a window of the community changes it.
   */
  keepPhotos(key: string, photos: readonly LocalFile[]): readonly LocalFile[]
  findKeptPhotos(key: string): readonly LocalFile[] | undefined
  /** Copies a stored value to the phone's preferences. `text` is null if the value was removed. */
  keepCopy(key: string, text: string | null): void
  /** Resolves with false if the login has expired. The app has then opened the login page above the iframe. */
  checkLogin(): Promise<boolean>
  /** Tells the app that the user has published a topic or a request for help, so that 创作圈 is loaded again. */
  reportNewCirclePost(): void
}

/**
 * Functions of the app, which a page in an iframe of the app calls instead of the phone's plugins. Empty if the code
 * does not run in such an iframe.
 */
export const appBridge: Partial<AppBridge> = {}

export const toBridgeRequest = ({ data, ...options }: HttpRequest): BridgeRequest =>
  data instanceof FormData ? { ...options, form: [...data] } : { ...options, data }
