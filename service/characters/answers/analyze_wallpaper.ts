import { ok, open, type Endpoint } from '../../core/call.ts'
import { drawPicture } from '../../core/pictures.ts'

/** Of a picture that names its colours; of any other the service knows none. */
function averageOf(address: string) {
  const colours = (drawPicture(address) ?? '').match(/#[\da-f]{6}\b/g) ?? []
  const mean = (from: number) =>
    Math.round(
      colours.reduce((sum, colour) => sum + parseInt(colour.slice(from, from + 2), 16), 0) / colours.length,
    )
  return colours.length ? { r: mean(1), g: mean(3), b: mean(5) } : {}
}

export const analyzeWallpaper: Endpoint = {
  '': open(({ query }) => ok(averageOf(query.image_url ?? ''))),
}
