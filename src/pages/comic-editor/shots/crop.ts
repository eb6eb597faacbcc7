import type { ShotCrop } from '@/api/records/comics'
import type { View } from '@/composables/usePanPinch'
import { clampNumber } from '../clamp-number'

interface Size {
  width: number
  height: number
}

export const zoomRange = { minScale: 0.5, maxScale: 3 }
const maxPan = 50

export const limitCrop = (crop?: Partial<ShotCrop> | null): ShotCrop => ({
  zoom: clampNumber(crop?.zoom ?? 1, zoomRange.minScale, zoomRange.maxScale),
  panX: clampNumber(crop?.panX ?? 0, -maxPan, maxPan),
  panY: clampNumber(crop?.panY ?? 0, -maxPan, maxPan),
})

/**
 * Returns the CSS transform for a crop. The element needs the default `transform-origin`, since crops are scaled
 * around the centre of the picture.
 */
export const cropTransform = ({ zoom, panX, panY }: ShotCrop) =>
  `scale(${zoom}) translate(${panX}%, ${panY}%)`

/**
 * Converts a crop for `usePanPinch`, which handles the user's gestures. A crop is measured from the centre of the
 * slot (the area of the comic page that shows the picture), `usePanPinch` measures from its upper left corner.
 */
export const viewFromCrop = ({ zoom, panX, panY }: ShotCrop, { width, height }: Size): View => ({
  scale: zoom,
  x: width * ((1 - zoom) / 2 + (zoom * panX) / 100),
  y: height * ((1 - zoom) / 2 + (zoom * panY) / 100),
})

export const cropFromView = ({ scale, x, y }: View, { width, height }: Size): ShotCrop =>
  limitCrop({
    zoom: scale,
    panX: (100 * (x / width - (1 - scale) / 2)) / scale,
    panY: (100 * (y / height - (1 - scale) / 2)) / scale,
  })

export const zoomBy = (crop: ShotCrop, step: number) =>
  limitCrop({ ...crop, zoom: Math.round((crop.zoom + step) * 100) / 100 })
