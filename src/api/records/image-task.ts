import type { Id } from './reply'

/** A picture that the service is to draw. */
export interface ImageRequest {
  type: 'map'
  params: { action: string; worldview_id: Id | null; map_style: Id | null }
}

/** What has become of a picture that the service draws. */
export interface ImageTask {
  /** 2 done, 3 failed; any other is on its way. */
  status?: number | string
  /** The first filled one counts, and so with the reason below. */
  result_image_url?: string
  image_url?: string
  map_url?: string
  /** Of a character. */
  portrait_url?: string
  error_message?: string
  msg?: string
  message?: string
  error?: string
}
