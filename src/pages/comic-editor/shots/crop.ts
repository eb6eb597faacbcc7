import type { ShotCrop } from '@/api/records/comics'
import type { View } from '@/composables/usePanPinch'

interface Size {
  width: number
  height: number
}

export const zoomRange = { smallest: 0.5, largest: 3 }
const furthestPan = 50

const within = (value: number, smallest: number, largest: number) =>
  Math.min(Math.max(Number(value) || 0, smallest), largest)

export const fitCrop = (crop?: Partial<ShotCrop> | null): ShotCrop => ({
  zoom: within(crop?.zoom ?? 1, zoomRange.smallest, zoomRange.largest),
  panX: within(crop?.panX ?? 0, -furthestPan, furthestPan),
  panY: within(crop?.panY ?? 0, -furthestPan, furthestPan),
})

/** About the middle, where elements are transformed unless told otherwise. */
export const cropTransform = ({ zoom, panX, panY }: ShotCrop) =>
  `scale(${zoom}) translate(${panX}%, ${panY}%)`

/** The same from the upper left corner, as fingers move it. */
export const viewOf = ({ zoom, panX, panY }: ShotCrop, { width, height }: Size): View => ({
  scale: zoom,
  x: width * ((1 - zoom) / 2 + (zoom * panX) / 100),
  y: height * ((1 - zoom) / 2 + (zoom * panY) / 100),
})

export const cropOf = ({ scale, x, y }: View, { width, height }: Size): ShotCrop =>
  fitCrop({
    zoom: scale,
    panX: (100 * (x / width - (1 - scale) / 2)) / scale,
    panY: (100 * (y / height - (1 - scale) / 2)) / scale,
  })

export const zoomBy = (crop: ShotCrop, step: number) =>
  fitCrop({ ...crop, zoom: Math.round((crop.zoom + step) * 100) / 100 })
