import type { Id } from './reply'

export interface MapRequest {
  type: 'map'
  params: { action: string; worldview_id: Id | null; map_style: Id | null }
}

/** The state of an image that the service is drawing. The app asks for it repeatedly until the image is finished. */
export interface ImageTask {
  /** 2 finished, 3 failed. With any other value, the image is still being drawn. */
  status?: number | string
  /**
   * The address of the finished image. The service sends it in this field or in one of the next two. The first one
   * that is not empty is used.
   */
  result_image_url?: string
  image_url?: string
  map_url?: string
  /** The address of the finished image, if it is the portrait of a character and the fields above are empty. */
  portrait_url?: string
  /**
   * The reason for a failure. The service sends it in this field or in one of the next three. The first one that is
   * not empty is used.
   */
  error_message?: string
  msg?: string
  message?: string
  error?: string
}
