import type { HttpReply, HttpRequest } from './http'
import type { PickedPictures, ChoosePicturesOptions } from './pictures'

/** A window takes the forms of another one for mere records: they go over as what they hold. */
export interface BridgeRequest extends HttpRequest {
  form?: [name: string, value: FormDataEntryValue][]
}

/** What the app does for a page of its own in a frame, since phones run no plugins there. */
export interface AppBridge {
  request(options: BridgeRequest): Promise<HttpReply>
  choosePictures(choice?: ChoosePicturesOptions): Promise<PickedPictures>
  copyText(text: string): Promise<void>
  /** Of what the page has stored; null for what it has removed. */
  keepCopy(key: string, text: string | null): void
  /** False when the login has ended: the login page lies above the frame. */
  checkLogin(): Promise<boolean>
}

/** Empty in the app itself, and where a page in a frame has nobody around it. */
export const appBridge: Partial<AppBridge> = {}

export const toBridgeRequest = ({ data, ...options }: HttpRequest): BridgeRequest =>
  data instanceof FormData ? { ...options, form: [...data] } : { ...options, data }
